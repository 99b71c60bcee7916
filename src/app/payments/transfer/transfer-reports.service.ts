/*
 * Sends the events of a balance transfer to analytics under a common journey name. `code` sends
 * nothing beyond the journey, while `transfer` adds the amount and the receiver. `checked` goes
 * through `transfer`, so both produce the same fields.
 */
import { Injectable, inject } from '@angular/core';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { NeverFails } from '@core/analytics/never-fails';
import { TrackingService } from '@core/analytics/tracking.service';
import type { BalanceTransfer } from '@core/payment/payment';
import type { BalanceTransferRequest } from '@core/records/balance-transfers';

export const TRANSFER_JOURNEY = 'balance transfer';

type CodeStep = 'OTP Submitted' | 'OTP Succeeded' | 'OTP Failed' | 'OTP Requested';
type TransferStep =
  'OTP Displayed' | `Transfer Balance ${'Amount Entered' | 'Cancelled' | 'Submitted' | 'Completed' | 'Failed'}`;

/** Sends the analytics events of a balance transfer. */
@Injectable({ providedIn: 'root' })
@NeverFails
export class TransferReportsService {
  private readonly tracking = inject(TrackingService);

  code(event: CodeStep): void {
    this.tracking.segmentTrack(event, { journey: TRANSFER_JOURNEY });
  }

  /** Reports an event of the transfer to analytics, with its amount and the receiving number. */
  transfer(event: TransferStep, { amount, targetMsisdn }: BalanceTransferRequest, failure?: unknown): void {
    const fields = { journey: TRANSFER_JOURNEY, transfer_amount: amount, transfer_msisdn: targetMsisdn };
    // Without a failure no error fields are added. They are spread last, so they win over a field
    // of the same name.
    this.tracking.segmentTrack(event, { ...fields, ...(failure ? getErrorSegmentObject(failure) : {}) });
  }

  /**
   * Takes the transfer in the form in which it is handed to the next step, where the amount is
   * called `enteredAmount`.
   */
  checked(event: TransferStep, { enteredAmount, targetMsisdn }: BalanceTransfer): void {
    this.transfer(event, { amount: enteredAmount, targetMsisdn });
  }
}
