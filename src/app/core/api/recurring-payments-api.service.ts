import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import type { RemovalAnswer } from '../records/backend';
import type { Enrollment } from '../payment/payment';
import type { AutoPayment, EnrollmentDetails } from '../payment/auto-payment';
import type { CardPaymentRequest, EnrollmentResult, PurchaseOrder } from '../records/orders';
import { address } from './address';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { orderAddresses } from './order-addresses';
import { OrderAddressPartsService } from './order-address-parts.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { idToRemove } from './verdict';

const enrollmentLabel =
  '{hostName}/api/v2.0/recurringpayment/{accountType}/invoices/{billingType}/{billingNumber}/enrollments';

/** Loads, creates and ends the automatic payment of an account's bills by card. */
@Injectable({ providedIn: 'root' })
export class RecurringPaymentsApiService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly addressParts = inject(OrderAddressPartsService);

  /** Loads the current automatic payment, with the card that it uses. */
  getLastEnrollments(): Promise<AutoPayment | undefined> {
    const endpointLabel = `${enrollmentLabel}?_format=json`;
    return this.api.getData(this.own('?_format=json'), { errorEvent: 'Autopayment enrollment', endpointLabel });
  }

  /** Loads the data for enrolling an account in automatic payment, such as the accepted payment methods. */
  getEnrollmentDetails(): Promise<EnrollmentDetails | undefined> {
    const endpointLabel = `${enrollmentLabel}/details?_format=json`;
    const options = { errorEvent: 'Autopayment enrollment', endpointLabel, timeout: ORDER_TIME_LIMIT };
    return this.api.getData(this.own('/details?_format=json'), options);
  }

  async removeEnrollment(id: string): Promise<RemovalAnswer | undefined> {
    const endpointLabel = `${enrollmentLabel}/{enrolledId}?_format=json`;
    return this.api.deleteData(this.own(address`/${idToRemove(id)}?_format=json`), {
      body: '',
      errorEvent: 'delete enrollment',
      endpointLabel,
    });
  }

  /**
   * Loads the customer's cards and the form for a new card, for enrolling an account in automatic payment. The answer
   * has the form of an order, but no id.
   */
  getEnrollmentForm(payment: Enrollment): Promise<PurchaseOrder | undefined> {
    const url = this.api.appServer + orderAddresses.enrollmentForm(this.addressParts.of(payment));
    const endpointLabel = `${enrollmentLabel}/newcardform?_format=json`;
    const options = { errorEvent: 'Enrollment newcardform', endpointLabel, timeout: ORDER_TIME_LIMIT };
    return this.api.getData(url, options);
  }

  enroll(payment: Enrollment, body: CardPaymentRequest): Promise<EnrollmentResult | undefined> {
    const url = this.api.appServer + orderAddresses.enroll(this.addressParts.of(payment));
    const endpointLabel = `${enrollmentLabel}?_format=json`;
    return this.api.postData(url, body, { errorEvent: 'Create Erollments', endpointLabel, pays: paying({ payment }) });
  }

  private own(end: string): string {
    const selectedAccountNumber = this.accounts.selectedAccountNumber();
    const place = this.addressParts.of({ paymentFlowName: 'autopayment', selectedAccountNumber });
    return this.api.appServer + orderAddresses.enrollments(place) + end;
  }
}
