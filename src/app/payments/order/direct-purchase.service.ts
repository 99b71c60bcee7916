import { Injectable, inject } from '@angular/core';
import { OffersApiService } from '@core/api/offers-api.service';
import type { BalancePurchase, BalancePurchaseRequest } from '@core/records/orders';
import type { DirectVerification } from '@core/purchases/hand-overs';
import { receiverOf } from '@core/purchases/payment';
import { OrderReportsService } from './order-reports.service';
import { isRefusal } from './refusal';
import type { PaymentEnd, PaymentResult } from './summary.service';

/** Buys from the balance or with the bill: at once, without an order, so that a request sent twice buys twice. */
@Injectable({ providedIn: 'root' })
export class DirectPurchaseService {
  private readonly api = inject(OffersApiService);
  private readonly reports = inject(OrderReportsService);

  /** Throws only a refusal: nothing was bought then. Nothing comes back when the session ended. */
  async buy(
    purchase: DirectVerification,
    otpValidation?: BalancePurchaseRequest['otpValidation'],
  ): Promise<PaymentEnd | undefined> {
    const { payment } = purchase;
    const lines = { accountNumber: payment.selectedAccountNumber, targetMsisdn: receiverOf(payment) };
    const body = { ...this.getPackageSaldoBody(purchase), ...(otpValidation && { otpValidation }) };
    try {
      const answer = await this.api.packagePurchaseSaldoPayment(body, lines);
      return answer && this.endOf(purchase, answer);
    } catch (failure) {
      if (isRefusal(failure)) throw failure;
      return this.endOf(purchase);
    }
  }

  /** What is bought, for as much as the choice of the method showed. */
  getPackageSaldoBody({ payment, method, option, details }: DirectVerification): BalancePurchaseRequest {
    const price = details.data?.amount?.value?.[0];
    const offer = payment.paymentFlowName === 'compras' ? payment.packageInfo : undefined;
    return {
      packageId: option.offerId ?? offer?.offerId?.value ?? offer?.packageId ?? '',
      paymentAmount: price?.amount ?? '',
      paymentCurrencyId: price?.currencyId,
      paymentMethodName: method,
    };
  }

  /** Without a result, or without any answer, the purchase is under way. */
  endOf({ payment, method }: DirectVerification, answer?: BalancePurchase): PaymentEnd {
    const { data, config } = answer ?? {};
    const orderStatus = data?.result ? (data.result.value ? 'success' : 'failed') : 'warning';
    const transactionId = data?.transactionId ?? data?.transactionDetails?.['orderId']?.value;
    this.reports.updateMedalliaValues({ payment, method }, 'CORE_BALANCE', orderStatus, String(transactionId ?? ''));
    return { orderStatus, response: data as PaymentResult | undefined, responseConfig: config };
  }
}
