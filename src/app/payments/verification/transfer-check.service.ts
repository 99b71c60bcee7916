/*
 * Builds what the last step shows for a balance transfer and provides the code step that carries
 * the transfer out. The page reads `contentOf` when it is created and calls `codeFor` on a press.
 * That sends a code and returns one function to send it again and one to pay with it. Paying goes
 * through `send`, which makes the transfer and reports its stages to analytics in the order in
 * which they happen.
 */
import { Injectable, inject } from '@angular/core';
import { Unpaid } from '@core/api/paying-request';
import { moneyOf, sumIn } from '@core/format/money';
import type { TransferVerification } from '@core/payment-flow/hand-overs';
import { SETTINGS } from '@core/settings';
import { DetailRowsService } from '../order/detail-rows.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import type { PaymentEnd } from '../order/summary.service';
import { TransferReportsService } from '../transfer/transfer-reports.service';
import { OneTimeCodeService } from './one-time-code.service';
import { type PaymentCheck, type PaymentCode, type VerificationContent, commonContent } from './payment-check';

const details = ['productType', 'transferAmount', 'fee', 'totalTransferAmount', 'targetMsisdn'];

/**
 * Content and pay button of the last step, the check, for balance transfers to another line. The balance is transferred
 * once the customer has entered a one-time code.
 */
@Injectable()
export class TransferCheck implements PaymentCheck<TransferVerification> {
  private readonly codes = inject(OneTimeCodeService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  private readonly purchases = inject(DirectPurchaseService);
  private readonly reports = inject(TransferReportsService);
  private readonly rows = inject(DetailRowsService);

  /**
   * Missing order data is tolerated: the total then falls back to the payment's own cost, and the
   * common texts are built from an empty record.
   */
  contentOf({ payment, order: { data, config } }: TransferVerification): VerificationContent {
    // An object counts only if its `show` is set and its value isn't empty, otherwise the
    // description is undefined. A plain value is passed on as it is.
    const description = config?.description;
    // Show the total including the fee, because that amount leaves the customer's balance.
    const paid = { ...payment, cost: sumIn(data?.['totalTransferAmount'], this.money) ?? payment.cost };
    return {
      ...commonContent(data ?? {}),
      paid,
      description:
        typeof description === 'object' ? (description?.show && description.value) || undefined : description,
      details: this.rows.paidRowsOf(paid, data, details),
      method: this.rows.rowsOf(data, ['paymentMethod', 'balance', 'newBalance']),
      actions: config?.actions ?? {},
    };
  }

  /**
   * Resolves to undefined if no template came back. The page then asks nothing and pays nothing.
   */
  async codeFor(verification: TransferVerification): Promise<PaymentCode | undefined> {
    const template = await this.codes.sendCode(verification);
    if (!template) return undefined;
    this.reports.checked('OTP Displayed', verification.payment);
    return {
      template,
      // Reported before the request goes out, so a resend counts even if sending fails.
      resend: () => {
        this.reports.code('OTP Requested');
        return this.codes.sendCode(verification, true);
      },
      pay: ({ code }) => this.send(verification, code),
    };
  }

  private async send(verification: TransferVerification, code: string): Promise<PaymentEnd | undefined> {
    const { payment } = verification;
    this.reports.code('OTP Submitted');
    let end: PaymentEnd | undefined;
    try {
      end = await this.purchases.transfer(verification, code);
    } catch (failure) {
      // Other failures don't prove that the code was refused, so they are passed on without this
      // event.
      if (failure instanceof Unpaid) this.reports.code('OTP Failed');
      throw failure;
    }
    // Report nothing to analytics if no answer arrived, because the outcome of the balance transfer is still unknown.
    if (!end?.response) return end;
    // Any end with a response gets here, even a failed one, which gives 'OTP Succeeded', 'Transfer
    // Balance Submitted' and 'Transfer Balance Failed'.
    this.reports.code('OTP Succeeded');
    this.reports.checked('Transfer Balance Submitted', payment);
    // A warning is neither success nor failure, so its events stop at 'Submitted'.
    if (end.orderStatus === 'warning') return end;
    this.reports.checked(`Transfer Balance ${end.orderStatus === 'success' ? 'Completed' : 'Failed'}`, payment);
    return end;
  }
}
