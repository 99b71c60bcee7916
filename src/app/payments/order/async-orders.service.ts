import { Injectable, inject } from '@angular/core';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import { UnusableAnswer, requireNotRefused } from '@core/api/verdict';
import { moneyOf } from '@core/format/money';
import { type PaymentWithOrder, combineWithOrder } from '@core/payment-flow/newest-payment';
import { orderIdOf } from '@core/payment-flow/open-order';
import type { OfferedMethod, OrderedPayment } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { AsyncOrderAnswer, AsyncOrderRequest, AsyncOrderUpdate } from '@core/records/orders';
import { SETTINGS } from '@core/settings';
import { DeviceIdentityService } from '@core/state/device-identity.service';

/**
 * Creates orders that are paid through a bank, a wallet or another outside service. An order that is never paid costs
 * nothing.
 */
@Injectable({ providedIn: 'root' })
export class AsyncOrdersService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly device = inject(DeviceIdentityService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];

  /**
   * Creates an order. Returns undefined if the session has ended. `payerAccount`: the wallet account that pays a bill.
   */
  async create<P extends OrderedPayment>(
    payment: P,
    option: OfferedMethod,
    payerAccount?: string,
  ): Promise<PaymentWithOrder<P, AsyncOrderAnswer> | undefined> {
    const method = option.paymentMethodName;
    const { group, confirmedHere } = factsOfMethod(method);
    const request = this.api.create(payment, method, {
      ...this.subjectOf(payment, option),
      ...(payment.paymentFlowName === 'factura' && { invoices: payment.invoices }),
      [group === 'wallet' ? 'paymentMethodName' : 'paymentMethod']: method,
      deviceId: this.device.getDeviceId(),
      ...(payerAccount && { payerAccount }),
      ...(confirmedHere && { isNative: option.isNative ?? undefined }),
    });
    const answer = requireNotRefused(await request);
    if (answer && !orderIdOf(answer)) throw new UnusableAnswer('No order');
    return answer && combineWithOrder(payment, answer, this.money);
  }

  /** Sends the payer's data to the bank. This pays nothing, so it can be repeated after any failure. */
  async sendPayer(
    payment: OrderedPayment,
    orderId: string,
    body: AsyncOrderUpdate,
  ): Promise<AsyncOrderAnswer | undefined> {
    return requireNotRefused(
      await this.api.sendPayer(payment, orderId, { deviceId: this.device.getDeviceId(), ...body }),
    );
  }

  /**
   * Returns the fields that say what an order pays for, such as the amount or the offer. Both the order and its
   * confirmation contain them.
   */
  subjectOf(payment: OrderedPayment, option: OfferedMethod): Partial<AsyncOrderRequest> {
    switch (payment.paymentFlowName) {
      case 'factura':
        return {
          amount: payment.enteredAmount,
          isPartialPayment: payment.isPartialPayment,
          invoices: payment.invoices,
        };
      case 'recargas':
        return { amount: payment.enteredAmount };
      case 'compras':
        return { offerId: this.getPackageOfferId(payment.packageInfo.offerId?.value, option) };
      case 'autoPacks':
        return { offerId: payment.offerId };
    }
  }

  private getPackageOfferId(own: string | number | null | undefined, option: OfferedMethod) {
    const { paymentMethodName: method, offerId } = option;
    return (factsOfMethod(method).offer === 'own' ? own : (offerId ?? own)) ?? undefined;
  }
}
