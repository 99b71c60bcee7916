import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import type { PaymentMethodCode } from '../names/payments';
import type {
  AsyncOrderAnswer,
  AsyncOrderUpdate,
  CardPaymentRequest,
  EnrollmentResult,
  InvoiceOrderDetails,
  OrderDetails,
  OrderStatus,
  PurchaseOrder,
  PurchaseOrderRequest,
} from '../records/orders';
import {
  type BillPayment,
  type Enrollment,
  type OrderedPayment,
  type PackagePurchase,
  type Payment,
  type TopUp,
  receiverOf,
} from '../purchases/payment';
import { paymentFlows } from '../purchases/payment-facts';
import { DeviceIdentityService } from '../session/device-identity.service';
import { PurchaseStateService } from '../session/purchase-state.service';
import { SETTINGS } from '../settings';
import { lastSelectedPaymentMethod } from '../storage/stored-keys';
import { KeldaApiService, answerOf } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { type OrderDoor, type OrderPlace, type StatusQuestion, cardOrders, orderAddresses } from './order-addresses';

type PayingLine = Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'selectedAccountNumber' | 'thirdPartyNumber'>;

const asyncLabel = '{hostName}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{selectedAccountNumber}';

const enrollmentLabel =
  '{hostName}/api/v2.0/recurringpayment/{accountType}/invoices/{billingType}/{billingNumber}/enrollments';

/** Purchase orders: made, paid, and asked how they stand. Status calls are streams, so that leaving them ends them. */
@Injectable({ providedIn: 'root' })
export class PaymentsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly device = inject(DeviceIdentityService);
  private readonly countryCode = inject(SETTINGS).countryCode;

  /** What a package or top-up costs, and how it can be paid. */
  getOrderDetails(
    payment: PackagePurchase | TopUp,
    chosenMethod?: PaymentMethodCode,
  ): Promise<OrderDetails | undefined> {
    const order = this.place(payment);
    const paymentMethod = chosenMethod ?? lastSelectedPaymentMethod.get();
    if (payment.paymentFlowName === 'recargas') {
      const path = orderAddresses.topUpDetails(order, { amount: payment.enteredAmount, paymentMethod });
      return answerOf(this.api.getData(this.base + path, { errorEvent: 'recharge', timeout: ORDER_TIME_LIMIT }));
    }
    const packetId = payment.packageInfo.offerId?.value ?? '';
    const deviceId = this.device.getDeviceId();
    const path = orderAddresses.packageDetails(order, { packetId, deviceId, paymentMethod });
    return answerOf(this.api.getData(this.base + path, { errorEvent: 'pacakges', timeout: ORDER_TIME_LIMIT }));
  }

  /** The same for a bill. Guatemala still asks the content back end. */
  getBillDetails(
    bill: Pick<BillPayment, 'selectedAccountNumber' | 'enteredAmount' | 'isPartialPayment'>,
  ): Promise<InvoiceOrderDetails | undefined> {
    const path = orderAddresses.billDetails(this.place({ ...bill, paymentFlowName: 'factura' }), {
      dueamount: bill.enteredAmount,
      isPartialPayment: bill.isPartialPayment,
      paymentMethod: lastSelectedPaymentMethod.get(),
    });
    const options = {
      errorEvent: 'orderdetails',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/{accountType}/invoices/{billingType}/{accountNumber}/orderdetails' +
        '?dueamount={selectedAmount}&isPartialPayment={isPartialPayment}&_format=json' +
        (lastSelectedPaymentMethod.get() ? '&paymentMethod={lastSelectedPaymentMethod}' : ''),
    };
    return answerOf(this.api.getData(this.api.getServerURL(this.countryCode === 'CO') + path, options));
  }

  createOrder(
    payment: Payment,
    body: PurchaseOrderRequest,
    door: OrderDoor = 'purchaseorders',
  ): Promise<PurchaseOrder | undefined> {
    const path = orderAddresses.create(this.place(payment), door);
    const options = { errorEvent: 'purchaseorders', timeout: ORDER_TIME_LIMIT };
    return answerOf(this.api.postData(this.base + path, body, options));
  }

  renewAutoPack(accountNumber: string, body: PurchaseOrderRequest): Promise<PurchaseOrder | undefined> {
    const options = {
      errorEvent: 'renew_autopacks',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/mobile/autopackets/subscribers/{currentAccountNumber}/purchaseorders?_format=json&renew=true',
    };
    return answerOf(this.api.postData(this.base + orderAddresses.renew({ accountNumber }), body, options));
  }

  /** The order once more, with the cards that were registered since. */
  readOrder(payment: Payment, orderId: string): Promise<PurchaseOrder | undefined> {
    const path = orderAddresses.readAgain(this.place(payment, orderId));
    const options = {
      errorEvent: 'Get Order Details Data',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/{accountType}/{payType}/{billingType}/{accountNumber}/purchaseorders/{transactionId}?_format=json',
    };
    return answerOf(this.api.getData(this.api.getServerURL() + path, options));
  }

  // By card

  payOrder(payment: OrderedPayment, orderId: string, body: CardPaymentRequest): Promise<unknown> {
    const { pay, events } = cardOrders[payment.paymentFlowName];
    const options = { errorEvent: events[0], pays: true };
    return answerOf(this.api.putData(this.base + pay(this.place(payment, orderId)), body, options));
  }

  cardOrderStatus(payment: OrderedPayment, orderId: string, question: StatusQuestion): Observable<OrderStatus> {
    const { status, events } = cardOrders[payment.paymentFlowName];
    return this.api.getData(this.base + status(this.place(payment, orderId), question), {
      errorEvent: events[1],
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{this.getServerURL(true)}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{accountNumber}' +
        '/purchaseorders/{transactionId}/status',
    });
  }

  // By an account at a bank or wallet; the reports are named after the method

  confirmAsyncOrder(payment: Payment, orderId: string, body: AsyncOrderUpdate): Promise<AsyncOrderAnswer | undefined> {
    const url = this.base + orderAddresses.confirmAsync(this.place(payment, orderId));
    const endpointLabel = `${asyncLabel}/purchaseordersasync/{purchaseorderId}?_format=json${targetLabel(payment)}`;
    const options = { errorEvent: body.paymentMethod, endpointLabel, pays: true };
    return answerOf(this.api.putData(url, body, options));
  }

  asyncOrderStatus(
    payment: Payment,
    orderId: string,
    method: PaymentMethodCode,
    question: StatusQuestion,
  ): Observable<OrderStatus> {
    return this.api.getData(this.base + orderAddresses.asyncStatus(this.place(payment, orderId), question), {
      errorEvent: method,
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        `${asyncLabel}/purchaseorders/{purchaseorderId}/status?attempt={statusCurruntInterval}` +
        `&force=true&_format=json${question.force ? '&force=true' : ''}${targetLabel(payment)}`,
    });
  }

  /** Starts the subscription of an account that is to pay bills. */
  subscribeMethod(paymentMethod: PaymentMethodCode, deviceId: string): Promise<AsyncOrderAnswer | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const path = orderAddresses.subscribe(type, this.accounts.getCurrentAccountPlanType());
    const options = { errorEvent: `${paymentMethod}_payment_subscription`, timeout: ORDER_TIME_LIMIT };
    return answerOf(this.api.postData(this.base + path, { deviceId, paymentMethod }, options));
  }

  // Automatic payment of bills by card

  /** The customer's cards and the form of a new one: an order without an id. */
  getEnrollmentForm(payment: Enrollment): Promise<PurchaseOrder | undefined> {
    const url = this.base + orderAddresses.enrollmentForm(this.place(payment));
    const endpointLabel = `${enrollmentLabel}/newcardform?_format=json`;
    const options = { errorEvent: 'Enrollment newcardform', endpointLabel, timeout: ORDER_TIME_LIMIT };
    return answerOf(this.api.getData(url, options));
  }

  enroll(payment: Enrollment, body: CardPaymentRequest): Promise<EnrollmentResult | undefined> {
    const url = this.base + orderAddresses.enroll(this.place(payment));
    const endpointLabel = `${enrollmentLabel}?_format=json`;
    return answerOf(this.api.postData(url, body, { errorEvent: 'Create Erollments', endpointLabel, pays: true }));
  }

  private get base(): string {
    return this.api.getServerURL(true);
  }

  private place(payment: PayingLine, orderId = ''): OrderPlace {
    const { selectedAccountNumber, paymentFlowName } = payment;
    const { orderKind } = paymentFlows[paymentFlowName];
    return {
      accountType: this.accounts.selectedAccountType() ?? 'home',
      kind: orderKind === 'packets' ? this.purchase.getPurchasesType() : orderKind,
      accountNumber: selectedAccountNumber,
      subscriber: this.accounts.getSubscriberId(selectedAccountNumber),
      subscriptionType: this.accounts.getSubscriptionType(),
      target: receiverOf(payment),
      orderId,
    };
  }
}

const targetLabel = ({ paymentFlowName }: Payment) =>
  paymentFlowName === 'factura' ? '' : '&targetMsisdn={currentAccount}';
