/*
 * Asks the back end for an order's QR code and for the status of its payment. Both methods take
 * the same path: `OrderAddressPartsService` turns the payment and the order id into address parts,
 * `orderAddresses` makes a path of them, and the app server's address goes in front. The service
 * keeps no order itself, so callers pass the payment and the id with each call.
 */
import { Injectable, inject } from '@angular/core';
import type { Observable } from 'rxjs';
import type { PaymentMethodCode } from '../names/payments';
import type { FollowedPayment } from '../payment/payment';
import type { OrderStatus, PurchaseOrder, WalletConfirmation } from '../records/orders';
import { KeldaApiService } from './kelda-api.service';
import { type StatusQuestion, orderAddresses } from './order-addresses';
import { OrderAddressPartsService } from './order-address-parts.service';
import { ORDER_TIME_LIMIT } from './paying-request';

/**
 * Loads the QR codes that customers scan in another app to pay an order. `PurchaseOrdersService` creates the orders.
 */
@Injectable({ providedIn: 'root' })
export class QrOrdersApiService {
  private readonly api = inject(KeldaApiService);
  private readonly addressParts = inject(OrderAddressPartsService);

  /** Requests the QR code for a package or top-up. Orders for bills already contain theirs. */
  getCode(
    payment: FollowedPayment,
    purchaseorderId: string,
    paymentMethodName: PaymentMethodCode,
    billingData: WalletConfirmation['billingData'],
  ): Promise<PurchaseOrder | undefined> {
    const url = this.api.appServer + orderAddresses.qrCode(this.addressParts.of(payment, purchaseorderId));
    const options = {
      errorEvent: 'qrpurchasedata',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{serverURL}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{msisdn}' +
        '/qr/purchaseorders/{purchaseorderIdValue}?_format=json',
    };
    // The id in the body and the one given to the address parts come from the same argument, so
    // they can't name different orders.
    return this.api.putData(url, { purchaseorderId, paymentMethodName, billingData }, options);
  }

  /**
   * Failures aren't caught here, so they reach whoever subscribes.
   */
  status(payment: FollowedPayment, orderId: string, question: StatusQuestion): Observable<OrderStatus> {
    const url = this.api.appServer + orderAddresses.qrStatus(this.addressParts.of(payment, orderId), question);
    return this.api.watchData(url, { errorEvent: 'Qr Payment status', timeout: ORDER_TIME_LIMIT });
  }
}
