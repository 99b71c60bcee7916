/*
 * Wraps the three requests of a transfer, which share one resource per line: the form is read, the
 * typed data is posted back to it, and a final post moves the balance. The class stores nothing
 * between these steps, so the caller must carry the line's number and the typed data along.
 * `base()` supplies the start of each address, and `labelOf` supplies the text for failure
 * reports.
 */
import { Injectable, inject } from '@angular/core';
import type { BalanceTransfer } from '../payment/payment';
import type { BalanceTransferForm, BalanceTransferRequest, CheckedTransfer } from '../records/balance-transfers';
import type { BalancePurchase } from '../records/orders';
import { address } from './address';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { rejectBareRefusal } from './verdict';

const subscribers = '/api/v2.0/mobile/balancemanagement/subscribers';
/**
 * Only `subscribers` and `page` are filled in. `{accountNumber}` stays as literal text, so the
 * label is the same for every line.
 */
const labelOf = (page: string) => `{hostName}${subscribers}/{accountNumber}/${page}?_format=json`;

/** Transfers balance from one line to another: loads the form, checks the entered data, and sends the transfer. */
@Injectable({ providedIn: 'root' })
export class BalanceTransfersApiService {
  private readonly api = inject(KeldaApiService);

  getForm(accountNumber: string): Promise<BalanceTransferForm | undefined> {
    const url = this.base() + address`${accountNumber}/securetransferform?_format=json`;
    const options = { errorEvent: 'securetransferform_get', endpointLabel: labelOf('securetransferform') };
    return this.api.getData<BalanceTransferForm>(url, options);
  }

  check(accountNumber: string, typed: BalanceTransferRequest): Promise<CheckedTransfer | undefined> {
    const url = this.base() + address`${accountNumber}/securetransferform?_format=json`;
    const options = { errorEvent: 'securetransferform_post', endpointLabel: labelOf('securetransferform') };
    return rejectBareRefusal(this.api.postData(url, typed, { ...options, timeout: ORDER_TIME_LIMIT }));
  }

  /** Transfers an amount from the line's balance to another line. Each call moves money. */
  send(transfer: BalanceTransfer, verificationCode: string): Promise<BalancePurchase | undefined> {
    // The sending line goes into the path, the receiving line into the body. The code travels in
    // the same request as the amount, so no separate call confirms it.
    const { selectedAccountNumber, targetMsisdn, enteredAmount: amount } = transfer;
    const url = this.base() + address`${selectedAccountNumber}/securetransfer?_format=json`;
    const options = { errorEvent: 'securetransferform_validate_OTP', endpointLabel: labelOf('securetransfer') };
    const body = { targetMsisdn, amount, verificationCode };
    // Of the three requests, only this one passes `pays`. `paying` gets the transfer without an
    // order id, because a transfer has none here.
    return this.api.postData<BalancePurchase>(url, body, { ...options, pays: paying({ payment: transfer }) });
  }

  /**
   * Ends with a slash, because callers append the encoded number directly: `123` becomes
   * `…/subscribers/123/securetransfer`.
   */
  private base(): string {
    return `${this.api.serverOf('payments')}${subscribers}/`;
  }
}
