/*
 * Registers a new card in the window of the card processor and then brings the open order up to
 * date. `register` opens the window with the form data of the order and turns the first matching
 * event into one result. `refreshed` asks the back end for the order again and puts the cards and
 * form of the answer into the order that the caller already holds.
 */
import { Injectable, inject } from '@angular/core';
import { type Observable, filter, map, of, take } from 'rxjs';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { CardProcessorService, banCardGenericErrorMessage } from '@core/browser/card-processor.service';
import { EventsService } from '@core/events/events.service';
import type { PaymentMethodCode } from '@core/names/payments';
import { type OpenOrder, openOrderOf } from '@core/purchases/open-order';
import type { Payment } from '@core/purchases/payment';
import { SETTINGS } from '@core/settings';

export interface Registration {
  isAdded: boolean;
  message: string;
}

/**
 * Shared result both for a window that didn't open and for one that ended without a message.
 */
const failed: Registration = { isAdded: false, message: banCardGenericErrorMessage };

/** New cards that are registered in the processor's own window. */
@Injectable({ providedIn: 'root' })
export class CardRegistrationService {
  private readonly api = inject(PaymentsApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly events = inject(EventsService);
  private readonly processor = inject(CardProcessorService);

  /** Opens the window, which browsers allow within a click alone; tells once how it ended. */
  register({ newBancardForm }: OpenOrder, method: PaymentMethodCode): Observable<Registration> {
    const { processId, library } = newBancardForm ?? {};
    const isOpen = this.processor.loadBanCard(
      processId ?? undefined,
      library ?? undefined,
      method,
      'fromBillPaymentComponent',
    );
    // Without a window there is nothing to wait for, so the failure is emitted at once.
    if (!isOpen) return of(failed);
    return this.events.on('bancard_data_refresh').pipe(
      filter((name) => name === 'bancard_bill_payment'),
      take(1),
      map(() => {
        // An empty message counts as a failure, whatever the success flag says.
        const message = this.processor.displayAddBancardStatusForWebMobile();
        return message ? { isAdded: this.processor.banCardPayWithNewCardSuccessMsg(), message } : failed;
      }),
    );
  }

  /** The order with the cards that there are now. */
  async refreshed(payment: Payment, order: OpenOrder): Promise<OpenOrder> {
    const answer =
      payment.paymentFlowName === 'autopayment'
        ? await this.api.getEnrollmentForm(payment)
        : await this.api.readOrder(payment, order.id);
    // An answer without a configuration leaves the order as it was, with its old cards and form.
    if (!answer?.config) return order;
    const { id, cards, newBancardForm } = openOrderOf(answer, this.country);
    // An empty id doesn't replace the known one, but the cards and the form are replaced even if
    // the answer has none.
    return { ...order, id: id || order.id, cards, newBancardForm };
  }
}
