import { Injectable, inject } from '@angular/core';
import { HttpErrorResponse } from '@angular/common/http';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import type { PaymentMethodCode } from '@core/names/payments';
import { orderIdOf } from '@core/purchases/open-order';
import type { OfferedMethod, OrderedPayment } from '@core/purchases/payment';
import { factsOfMethod } from '@core/purchases/payment-facts';
import type { AsyncOrderAnswer, AsyncOrderRequest } from '@core/records/orders';
import { DeviceIdentityService } from '@core/session/device-identity.service';

/** They sell a package under its own offer id, the others under that of their entry. */
const ownOffer: readonly PaymentMethodCode[] = ['Async_bitcoins', 'Async_ClaveCard', 'Async_Yappy', 'Async_Paypal'];

/** Makes the orders that an account, a bank or a wallet pays. One that is left costs nothing. */
@Injectable({ providedIn: 'root' })
export class AsyncOrdersService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly device = inject(DeviceIdentityService);

  /** Nothing when the request was dropped. `payerAccount`: the wallet that pays a bill. */
  async create(
    payment: OrderedPayment,
    option: OfferedMethod,
    payerAccount?: string,
  ): Promise<AsyncOrderAnswer | undefined> {
    const method = option.paymentMethodName;
    const isWallet = factsOfMethod(method).group === 'wallet';
    const answer = await this.api.create(payment, method, {
      ...this.subjectOf(payment, option),
      [isWallet ? 'paymentMethodName' : 'paymentMethod']: method,
      deviceId: this.device.getDeviceId(),
      ...(payerAccount && { payerAccount }),
      ...(method === 'Async_Nequi' && { isNative: option.isNative ?? undefined }),
    });
    if (answer && !orderIdOf(answer)) throw new HttpErrorResponse({ status: 200, statusText: 'No order' });
    return answer;
  }

  /** What the order is about, as its confirmation names it once more. */
  subjectOf(payment: OrderedPayment, option: OfferedMethod): Partial<AsyncOrderRequest> {
    switch (payment.paymentFlowName) {
      case 'factura':
        return { amount: payment.enteredAmount, isPartialPayment: payment.isPartialPayment };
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
    const isOwn = ownOffer.includes(method) || factsOfMethod(method).group === 'wallet';
    return (isOwn ? own : (offerId ?? own)) ?? undefined;
  }
}
