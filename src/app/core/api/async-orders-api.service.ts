import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import type { PaymentMethodCode } from '../names/payments';
import type { FollowedPayment, OrderedPayment } from '../payment/payment';
import { type AccountUse, factsOfMethod, mayHavePaid } from '../payment/payment-facts';
import type {
  AsyncOrderAnswer,
  AsyncOrderRequest,
  AsyncOrderUpdate,
  OrderStatus,
  PaypalRequest,
  SubscriptionUpdate,
} from '../records/orders';
import { paying } from './followed-payment';
import { type CallOptions, KeldaApiService } from './kelda-api.service';
import { type StatusQuestion, orderAddresses } from './order-addresses';
import { OrderAddressPartsService } from './order-address-parts.service';
import { ORDER_TIME_LIMIT } from './paying-request';

const label = '{hostName}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{selectedAccountNumber}';
const targetLabel = ({ paymentFlowName }: FollowedPayment) =>
  paymentFlowName === 'factura' ? '' : '&targetMsisdn={currentAccount}';

/**
 * Creates and pays orders through a bank, a wallet or another outside service. In failure reports, most of these calls
 * are named after the payment method.
 */
@Injectable({ providedIn: 'root' })
export class AsyncOrdersApiService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly addressParts = inject(OrderAddressPartsService);

  create(
    payment: OrderedPayment,
    method: PaymentMethodCode,
    body: AsyncOrderRequest,
  ): Promise<AsyncOrderAnswer | undefined> {
    const url = this.api.appServer + orderAddresses.createAsync(this.addressParts.of(payment), method);
    return this.api.postData(url, body, { errorEvent: method, timeout: ORDER_TIME_LIMIT });
  }

  confirm(
    payment: FollowedPayment,
    orderId: string,
    body: AsyncOrderUpdate,
    use: AccountUse = 'stored',
  ): Promise<AsyncOrderAnswer | undefined> {
    const endpointLabel = `${label}/purchaseordersasync/{purchaseorderId}?_format=json${targetLabel(payment)}`;
    return this.update(payment, orderId, body, {
      endpointLabel,
      pays: paying({ orderId, payment, method: body.paymentMethod, leadsOn: !mayHavePaid(body.paymentMethod, use) }),
    });
  }

  /** Sends the payer's data to a bank, which then opens its page or sends a one-time code. No money moves yet. */
  sendPayer(payment: OrderedPayment, orderId: string, body: AsyncOrderUpdate): Promise<AsyncOrderAnswer | undefined> {
    // If the bank's page opens next, the answer must contain its address. If the bank sends a one-time code, the answer
    // may be empty.
    const mayBeEmpty = factsOfMethod(body.paymentMethod).place === 'code';
    return this.update(payment, orderId, body, { mayBeEmpty, timeout: ORDER_TIME_LIMIT });
  }

  /** Requests the address of PayPal's page. No money moves before the customer accepts there. */
  openPaypal(payment: OrderedPayment, orderId: string, body: PaypalRequest): Promise<AsyncOrderAnswer | undefined> {
    const url = this.api.appServer + orderAddresses.openPaypal(this.addressParts.of(payment, orderId));
    return this.api.putData(url, body, { timeout: ORDER_TIME_LIMIT });
  }

  status(
    payment: FollowedPayment,
    orderId: string,
    method: PaymentMethodCode,
    question: StatusQuestion,
  ): Observable<OrderStatus> {
    const path = orderAddresses.asyncStatus(this.addressParts.of(payment, orderId), question);
    return this.api.watchData(this.api.appServer + path, {
      errorEvent: method,
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        `${label}/purchaseorders/{purchaseorderId}/status?attempt={statusCurruntInterval}` +
        `&force=true&_format=json${question.force ? '&force=true' : ''}${targetLabel(payment)}`,
    });
  }

  /** Asks for the status of an order that is paid outside the app. */
  progress(
    payment: FollowedPayment,
    orderId: string,
    method: PaymentMethodCode | undefined,
    question: StatusQuestion,
  ): Observable<OrderStatus> {
    const path = orderAddresses.progress(this.addressParts.of(payment, orderId), method, question);
    return this.api.watchData(this.api.appServer + path, { errorEvent: method, timeout: ORDER_TIME_LIMIT });
  }

  /** Starts to register a payment method that will pay the account's bills. */
  subscribe(paymentMethod: PaymentMethodCode, deviceId: string): Promise<AsyncOrderAnswer | undefined> {
    const options = { errorEvent: `${paymentMethod}_payment_subscription`, timeout: ORDER_TIME_LIMIT };
    return this.api.postData(this.subscriptionUrl(), { deviceId, paymentMethod }, options);
  }

  /**
   * Sends further data for the registration of a payment method, which `subscribe` has started. The last answer has a
   * message for the user.
   */
  updateSubscription(body: SubscriptionUpdate): Promise<AsyncOrderAnswer | undefined> {
    const options = { errorEvent: body.paymentMethod, timeout: ORDER_TIME_LIMIT };
    return this.api.putData(this.subscriptionUrl(), body, options);
  }

  private subscriptionUrl(): string {
    const type = this.accounts.selectedAccountType() ?? 'home';
    return this.api.appServer + orderAddresses.subscribe(type, this.accounts.getCurrentAccountPlanType());
  }

  private update(
    payment: FollowedPayment,
    orderId: string,
    body: AsyncOrderUpdate,
    options: CallOptions,
  ): Promise<AsyncOrderAnswer | undefined> {
    const method = body.paymentMethod;
    const url = this.api.appServer + orderAddresses.confirmAsync(this.addressParts.of(payment, orderId), method);
    return this.api.putData(url, body, { errorEvent: method, ...options });
  }
}
