/*
 * Turns a purchase into one request, and the answer to that request into a `PaymentEnd`. Each
 * public method builds the body and address for its own kind of purchase, then hands the running
 * promise to `endOf`, which tells an outcome, an ended session and an unpaid purchase apart and
 * reports the outcome for the survey. Nothing is remembered between calls: the service holds only
 * its injected helpers and the currency of the country.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address, withQuery } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { BalanceTransfersApiService } from '@core/api/balance-transfers-api.service';
import { OffersApiService } from '@core/api/offers-api.service';
import { Unpaid } from '@core/api/paying-request';
import { paying } from '@core/api/followed-payment';
import { isDone } from '@core/api/verdict';
import { moneyOf, sumIn } from '@core/format/money';
import { getCurrentData } from '@core/format/values';
import type {
  DirectVerification,
  LoanVerification,
  ScratchCardVerification,
  TransferVerification,
} from '@core/payment-flow/hand-overs';
import { receiverOf } from '@core/payment/payment';
import { factsOfMethod, outcomeOf } from '@core/payment/payment-facts';
import { costForRequest, costOf } from '@core/payment-flow/price';
import type { BalancePurchase, BalancePurchaseRequest, InvoiceTopUpRequest } from '@core/records/orders';
import { OrderReportsService } from './order-reports.service';
import type { PaymentEnd, PaymentResult } from './summary.service';

const upselling = '/api/v2.0/mobile/upselling/subscribers';

/**
 * Makes purchases without an order: from the balance, charged to the bill, or with the code of a printed top-up card.
 * It also transfers balance to another line. A request that is sent twice would buy twice. All methods throw nothing
 * but `Unpaid`, and return undefined if the session ended.
 */
@Injectable({ providedIn: 'root' })
export class DirectPurchaseService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  /**
   * Must stay below `country`, because field initializers run from top to bottom and this one
   * reads it. The lookup happens once, when the service is created.
   */
  private readonly money = moneyOf[this.country.countryCode];
  private readonly offers = inject(OffersApiService);
  private readonly reports = inject(OrderReportsService);
  private readonly transfers = inject(BalanceTransfersApiService);

  buy(
    purchase: DirectVerification,
    otpValidation?: BalancePurchaseRequest['otpValidation'],
  ): Promise<PaymentEnd | undefined> {
    const { payment } = purchase;
    const lines = { accountNumber: payment.selectedAccountNumber, targetMsisdn: receiverOf(payment), payment };
    // Spreading an undefined `otpValidation` adds nothing, so the key is absent from the body if
    // the caller passes none.
    const body = { ...this.getPackageSaldoBody(purchase), ...(otpValidation && { otpValidation }) };
    return this.endOf(purchase, this.offers.packagePurchaseSaldoPayment(body, lines));
  }

  /**
   * Uses the same API call as `buy`, but takes the package id and the price from the loan itself,
   * not from `getPackageSaldoBody`. If no price is found in the currency of the country, the
   * amount is an empty string and the currency undefined.
   */
  borrow(purchase: LoanVerification): Promise<PaymentEnd | undefined> {
    const { payment, method, loan, isListed } = purchase;
    const price = sumIn(loan.price, this.money);
    const body = {
      packageId: getCurrentData(loan, 'offerId', 'packageId'),
      paymentAmount: price?.amount ?? '',
      paymentCurrencyId: price?.currency,
      paymentMethodName: method,
    };
    // `Loan_Balance` is a loan whether listed or not, `Loan_Packets` only if it isn't listed. So
    // `Loan_Packets` with `isListed` true is sent with `isLoan` false, like any other method.
    const isLoan = method === 'Loan_Balance' || (method === 'Loan_Packets' && !isListed);
    const lines = { accountNumber: payment.selectedAccountNumber, targetMsisdn: receiverOf(payment), isLoan };
    const paid = { payment, method, borrowed: loan };
    return this.endOf(purchase, this.offers.packagePurchaseSaldoPayment(body, { ...lines, ...paid }));
  }

  /** Charges a purchase to the bill, with the one-time code that was sent to the paying line. */
  buyWithCode(purchase: DirectVerification, verificationCode: string): Promise<PaymentEnd | undefined> {
    const { payment, method, details } = purchase;
    const targetMsisdn = receiverOf(payment);
    // A top-up has no package, so its body names the receiving line and an amount. Any other flow
    // sends the package body, and there the receiver travels only in the query of the address.
    const body: BalancePurchaseRequest | InvoiceTopUpRequest =
      payment.paymentFlowName === 'recargas'
        ? {
            targetMsisdn,
            amount: costForRequest(payment, details, this.money),
            paymentMethodName: method,
            verificationCode,
          }
        : { ...this.getPackageSaldoBody(purchase), verificationCode };
    // The paying account goes into the path in its clipped form, while the receiving line goes
    // into the query.
    const payer = this.country.getClippedAccountNum(payment.selectedAccountNumber);
    const path = withQuery(address`${payer}/acquiredoffers`, { targetMsisdn, _format: 'json' });
    // The label repeats the shape of the address with placeholders in place of the numbers, so it
    // has to be changed together with `path`.
    const options = {
      errorEvent: 'invoice_charge_security',
      pays: paying({ payment }),
      endpointLabel: `{hostName}${upselling}/{accountNumber}/acquiredoffers?targetMsisdn={targetMsisdn}&_format=json`,
    };
    const url = `${this.api.contentServer}${upselling}/${path}`;
    return this.endOf(purchase, this.api.postData<BalancePurchase>(url, body, options));
  }

  /** Tops up with the code of a printed top-up card. A code works only once, so this request can safely be repeated. */
  redeemScratchCard(purchase: ScratchCardVerification): Promise<PaymentEnd | undefined> {
    const { payment, barCodeInput } = purchase;
    const path = address`${payment.selectedAccountNumber}/rechargeclaim?_format=json`;
    const url = `${this.api.appServer}${upselling}/${path}`;
    const options = {
      errorEvent: 'rechargeclaimEvent',
      pays: paying({ payment }),
      endpointLabel:
        `{serverURL}${upselling}/{currentSelectedAccountMsidn}/rechargeclaim` +
        '?_format=json&targetMsisdn={currentThirdPartyMsidn}',
    };
    const body = { code: barCodeInput, transactionId: '0' };
    // The path already ends in a query with `_format`, so `withQuery` has to extend that query
    // with the receiving line, not start a second one.
    const request = this.api.postData<BalancePurchase>(
      withQuery(url, { targetMsisdn: receiverOf(payment) }),
      body,
      options,
    );
    return this.endOf(purchase, request);
  }

  /**
   * Needs no body of its own, because the transfer service takes the payment and the code. The
   * answer still goes through `endOf`, so a transfer ends by the same rules as a purchase.
   */
  transfer(verification: TransferVerification, verificationCode: string): Promise<PaymentEnd | undefined> {
    return this.endOf(verification, this.transfers.send(verification.payment, verificationCode));
  }

  /**
   * Returns the body of the request that buys a package, with the price that the page for choosing the payment method
   * showed.
   */
  private getPackageSaldoBody({ payment, method, option, details }: DirectVerification): BalancePurchaseRequest {
    // Only the flow `compras` is read for package details. In other flows `offer` is undefined,
    // and the id can come from the chosen option alone.
    const offer = payment.paymentFlowName === 'compras' ? payment.packageInfo : undefined;
    const cost = costOf(payment, details.data, this.money);
    // The id of the chosen option wins over those of the package, and an empty string is sent if
    // there is none. A free method sends the amount 0 but keeps the currency of the cost; for any
    // other method a missing cost becomes an empty string, so that it can't be mistaken for a
    // price of 0.
    return {
      packageId: option.offerId ?? offer?.offerId?.value ?? offer?.packageId ?? '',
      paymentAmount: factsOfMethod(method).group === 'free' ? 0 : (cost?.amount ?? ''),
      paymentCurrencyId: cost?.currency,
      paymentMethodName: method,
    };
  }

  /**
   * Waits for the request and derives the outcome, whichever method sent it. Undefined passes
   * through as the sign of an ended session, and `Unpaid` is the one failure that reaches the
   * caller.
   */
  private async endOf(
    purchase: DirectVerification | LoanVerification | ScratchCardVerification | TransferVerification,
    request: Promise<BalancePurchase | undefined>,
  ): Promise<PaymentEnd | undefined> {
    // Starts as an empty object, not as undefined, so that a failure swallowed below still gets
    // past the check for an ended session and yields a result.
    let answer: BalancePurchase | undefined = {};
    try {
      answer = await request;
    } catch (failure) {
      // Any other failure leaves open whether the purchase was carried out. It must not look like
      // an unpaid one, or the user might buy again.
      if (failure instanceof Unpaid) throw failure;
    }
    if (!answer) return undefined;
    const { data, config } = answer;
    // The verdict on the whole answer comes first. The one on `data` counts only if the first is
    // null or undefined, so a false from the whole answer stands.
    const orderStatus = outcomeOf(isDone(answer) ?? isDone(data));
    const transactionId = data?.transactionId ?? data?.transactionDetails?.['orderId']?.value;
    // Surveys name free packages by their payment method, because nothing is taken from the balance.
    const isFree = purchase.by === 'line' && factsOfMethod(purchase.method).group === 'free';
    const method = isFree ? purchase.method : surveyMethods[purchase.by];
    // Runs before the return for every outcome, but not for an ended session or an unpaid
    // purchase, which have left the method by now. The fallback keeps a missing id from being
    // reported as the text "undefined".
    this.reports.updateMedalliaValues(purchase, method, orderStatus, String(transactionId ?? ''));
    return { orderStatus, response: data as PaymentResult | null | undefined, responseConfig: config };
  }
}

/**
 * The keys are the values of `by`, so a new kind of purchase needs an entry here. The constant may
 * stand below the class because it is read only when a request has ended.
 */
const surveyMethods = {
  line: 'CORE_BALANCE',
  loan: 'LOAN',
  scratchCard: 'scratchCard',
  transfer: 'CORE_BALANCE',
} as const;
