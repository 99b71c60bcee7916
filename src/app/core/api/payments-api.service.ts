import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PaymentMethodCode } from '../names/payments';
import type {
  CardPaymentRequest,
  InvoiceOrderDetails,
  OrderDetails,
  OrderStatus,
  PurchaseOrder,
  PurchaseOrderRequest,
} from '../records/orders';
import {
  type BillPayment,
  type FollowedPayment,
  type OrderedPayment,
  type PackagePurchase,
  type Payment,
  type TopUp,
} from '../payment/payment';
import { DeviceIdentityService } from '../state/device-identity.service';
import { lastSelectedPaymentMethod } from '../storage/stored-keys';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { type OrderEndpoint, type StatusQuestion, cardOrders, orderAddresses } from './order-addresses';
import { OrderAddressPartsService } from './order-address-parts.service';
import { rejectBareRefusal } from './verdict';

/** Creates orders, pays them by card and requests their status. Unsubscribing from a status request cancels it. */
@Injectable({ providedIn: 'root' })
export class PaymentsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly addressParts = inject(OrderAddressPartsService);
  private readonly device = inject(DeviceIdentityService);

  /** Loads the price and the payment methods of a package or top-up. */
  getOrderDetails(
    payment: PackagePurchase | TopUp,
    chosenMethod?: PaymentMethodCode,
  ): Promise<OrderDetails | undefined> {
    const order = this.addressParts.of(payment);
    const paymentMethod = chosenMethod ?? lastSelectedPaymentMethod.get();
    if (payment.paymentFlowName === 'recargas') {
      const path = orderAddresses.topUpDetails(order, { amount: payment.enteredAmount, paymentMethod });
      const options = { errorEvent: 'recharge', timeout: ORDER_TIME_LIMIT };
      return rejectBareRefusal(this.api.getData(this.api.appServer + path, options));
    }
    const packetId = payment.packageInfo.offerId?.value ?? '';
    const deviceId = this.device.getDeviceId();
    const path = orderAddresses.packageDetails(order, { packetId, deviceId, paymentMethod });
    const options = { errorEvent: 'pacakges', timeout: ORDER_TIME_LIMIT };
    return rejectBareRefusal(this.api.getData(this.api.appServer + path, options));
  }

  /** Loads the amount and the payment methods of a bill. Guatemala still uses the content back end for this. */
  getBillDetails(
    bill: Pick<BillPayment, 'selectedAccountNumber' | 'enteredAmount' | 'isPartialPayment'>,
  ): Promise<InvoiceOrderDetails | undefined> {
    const path = orderAddresses.billDetails(this.addressParts.of({ ...bill, paymentFlowName: 'factura' }), {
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
    return rejectBareRefusal(this.api.getData(this.api.serverOf('payments') + path, options));
  }

  /** Loads the total and the payment methods for bills of several accounts. */
  getSeveralBillsDetails(
    bills: Pick<BillPayment, 'selectedAccountNumber' | 'enteredAmount' | 'invoices'>,
  ): Promise<InvoiceOrderDetails | undefined> {
    const order = this.addressParts.of({ ...bills, paymentFlowName: 'factura' });
    const path = orderAddresses.severalBillsDetails(order, bills.enteredAmount);
    const options = {
      errorEvent: 'orderdetails',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/{accountType}/invoices/{billingType}/{accountNumber}/orderdetails' +
        '?dueamount={selectedAmount}&_format=json',
    };
    const url = this.api.serverOf('payments') + path;
    return rejectBareRefusal(this.api.postData(url, { invoices: bills.invoices }, options));
  }

  createOrder(
    payment: Payment,
    body: PurchaseOrderRequest,
    endpoint: OrderEndpoint = 'purchaseorders',
  ): Promise<PurchaseOrder | undefined> {
    const path = orderAddresses.create(this.addressParts.of(payment), endpoint);
    const options = { errorEvent: 'purchaseorders', timeout: ORDER_TIME_LIMIT };
    return rejectBareRefusal(this.api.postData(this.api.appServer + path, body, options));
  }

  renewAutoPack(accountNumber: string, body: PurchaseOrderRequest): Promise<PurchaseOrder | undefined> {
    const options = {
      errorEvent: 'renew_autopacks',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/mobile/autopackets/subscribers/{currentAccountNumber}/purchaseorders?_format=json&renew=true',
    };
    return rejectBareRefusal(
      this.api.postData(this.api.appServer + orderAddresses.renew({ accountNumber }), body, options),
    );
  }

  /**
   * Loads an existing order again, because its list of cards also contains those that the customer has registered
   * since.
   */
  readOrder(payment: Payment, orderId: string): Promise<PurchaseOrder | undefined> {
    const path = orderAddresses.readAgain(this.addressParts.of(payment, orderId));
    const options = {
      errorEvent: 'Get Order Details Data',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{hostName}/api/v2.0/payment/{accountType}/{payType}/{billingType}/{accountNumber}/purchaseorders/{transactionId}?_format=json',
    };
    return this.api.getData(this.api.contentServer + path, options);
  }

  // Requests for orders that are paid by card

  payOrder(
    payment: OrderedPayment,
    orderId: string,
    method: PaymentMethodCode,
    body: CardPaymentRequest,
  ): Promise<unknown> {
    const { pay, events } = cardOrders[payment.paymentFlowName];
    const options = { errorEvent: events[0], pays: paying({ orderId, payment, method }) };
    return this.api.putData(this.api.appServer + pay(this.addressParts.of(payment, orderId)), body, options);
  }

  cardOrderStatus(payment: FollowedPayment, orderId: string, question: StatusQuestion): Observable<OrderStatus> {
    const { status, events } = cardOrders[payment.paymentFlowName];
    return this.api.watchData(this.api.appServer + status(this.addressParts.of(payment, orderId), question), {
      errorEvent: events[1],
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{this.getServerURL(true)}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{accountNumber}' +
        '/purchaseorders/{transactionId}/status',
    });
  }
}
