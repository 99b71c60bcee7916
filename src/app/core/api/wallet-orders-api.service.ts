/*
 * Sends the confirmation that pays an order, reads the order back and watches its status. All
 * three methods make a path from the payment and the order id, then put a server in front: the app
 * server for `confirm` and `readOrder`, the content server for `status`. Only `readOrder` examines
 * the answer for a refusal; the other two hand on what `KeldaApiService` returns.
 */
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PaymentMethodCode } from '../names/payments';
import type { FollowedPayment } from '../payment/payment';
import type { AsyncOrderAnswer, OrderStatus, PurchaseOrder, WalletConfirmation } from '../records/orders';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { type StatusQuestion, orderAddresses } from './order-addresses';
import { OrderAddressPartsService } from './order-address-parts.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { RefusedInAnswer, rejectBareRefusal } from './verdict';

const label =
  '{serverURL}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{msisdn}' +
  '/norvomoney/purchaseorders/{purchaseorderIdValue}';

/**
 * Pays orders with the operator's wallet and requests their status. The orders are created by `AsyncOrdersApiService`.
 */
@Injectable({ providedIn: 'root' })
export class WalletOrdersApiService {
  private readonly api = inject(KeldaApiService);
  private readonly addressParts = inject(OrderAddressPartsService);

  confirm(payment: FollowedPayment, body: WalletConfirmation): Promise<AsyncOrderAnswer | undefined> {
    // The order id and method are taken from the body, so the address and `pays` can't disagree
    // with what is sent.
    const { purchaseorderId: orderId, paymentMethodName: method } = body;
    const path = orderAddresses.confirmWallet(this.addressParts.of(payment, orderId));
    const pays = paying({ orderId, payment, method });
    const options = { errorEvent: 'norvomoneypurchasedata', endpointLabel: `${label}?_format=json`, pays };
    return this.api.putData(this.api.appServer + path, body, options);
  }

  /** Loads an order. Rejects with the wallet's message if the wallet refuses to pay it. */
  async readOrder(payment: FollowedPayment, orderId: string): Promise<PurchaseOrder | undefined> {
    const path = orderAddresses.readWalletOrder(this.addressParts.of(payment, orderId));
    const options = { errorEvent: 'norvomoneyorderdetails', timeout: ORDER_TIME_LIMIT };
    // Rejects a refusal that has neither `data` nor `config`. A refusal written inside `data` gets
    // through and is caught by the status check below.
    const answer = await rejectBareRefusal(this.api.getData<PurchaseOrder>(this.api.appServer + path, options));
    const { status, message }: { status?: unknown; message?: string | null } = answer?.data ?? {};
    // Through `String`, the values false, 'false', 0 and '0' all count as a refusal. A missing
    // status becomes 'undefined', which doesn't match, so an order without one is returned, as is
    // an undefined answer.
    if (/^(false|0)$/.test(String(status))) throw new RefusedInAnswer({ message });
    return answer;
  }

  /** Requests the status of an order, from the content back end in countries that have one. */
  status(
    payment: FollowedPayment,
    orderId: string,
    method: PaymentMethodCode,
    question: StatusQuestion,
  ): Observable<OrderStatus> {
    // `method` is used twice: for the path and as the name of the error event.
    const path = orderAddresses.walletStatus(this.addressParts.of(payment, orderId), method, question);
    return this.api.watchData(this.api.contentServer + path, {
      errorEvent: method,
      endpointLabel: `${label}/status`,
      timeout: ORDER_TIME_LIMIT,
    });
  }
}
