import { Injectable, inject } from '@angular/core';
import { type Observable, filter, map, of, take } from 'rxjs';
import { CardsApiService } from '@core/api/cards-api.service';
import {
  type CardWindowSource,
  CardProcessorService,
  banCardGenericErrorMessage,
} from '@core/browser/card-processor.service';
import { EventsService } from '@core/events/events.service';
import type { PaymentMethodCode } from '@core/names/payments';
import { openOrderOf } from '@core/payment-flow/open-order';
import type { ProcessorCardForm } from '@core/records/cards';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { PageVisitService, closeWithPage } from '@core/ui/page-visit.service';
import { ReadingService } from '@core/ui/reading.service';

export interface Registration {
  isAdded: boolean;
  message: string;
}

const failed: Registration = { isAdded: false, message: banCardGenericErrorMessage };

/** Registers new cards in a window of the card processor. The outcome is returned as an observable that emits once. */
@Injectable({ providedIn: 'root' })
export class CardRegistrationService {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(CardsApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly events = inject(EventsService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly reading = inject(ReadingService);
  private readonly processor = inject(CardProcessorService);

  /**
   * Registers a card during a payment, with the form that the order contains. Call this method directly when the
   * customer presses a button, because browsers block windows that open later.
   */
  register(form: ProcessorCardForm | null | undefined, method: PaymentMethodCode): Observable<Registration> {
    return this.open(form, method, 'fromBillPaymentComponent') ? this.outcome('bancard_bill_payment') : of(failed);
  }

  /**
   * Registers a card outside of a payment. If the browser blocks the card processor's window, a dialog asks the user to
   * open it. Returns undefined if the user doesn't. Rejects if the form for the card can't be loaded.
   */
  async registerNew(source: CardWindowSource): Promise<Observable<Registration> | undefined> {
    const page = this.pageVisit.leaveSignal;
    const answer = await this.reading.during(() => this.api.getProcessorForm());
    if (!answer || page.aborted) return undefined;
    const form = openOrderOf(answer, this.country).newBancardForm;
    if (!form?.processId || !form.library) return of(failed);
    const open = () => this.open(form, 'bancard', source);
    return open() || (await this.askToOpen(open, page)) ? this.outcome('bancard_manage_card') : undefined;
  }

  private open(form: ProcessorCardForm | null | undefined, method: PaymentMethodCode, source: CardWindowSource) {
    return this.processor.loadBanCard(form?.processId ?? undefined, form?.library ?? undefined, method, source);
  }

  private async askToOpen(open: () => boolean, page: AbortSignal): Promise<boolean> {
    let isOpen = false;
    const text = 'Registra tu tarjeta en la página segura de Bancard.';
    const question = await this.alerts.presentCustomAlert('Nueva tarjeta', text, [
      { text: 'CANCELAR', role: 'cancel' },
      { text: 'CONTINUAR', handler: () => void (isOpen = open()) },
    ]);
    closeWithPage(question, page);
    await question.onDidDismiss();
    return isOpen;
  }

  private outcome(name: 'bancard_bill_payment' | 'bancard_manage_card'): Observable<Registration> {
    return this.events.on('bancard_data_refresh').pipe(
      filter((source) => source === name),
      take(1),
      map(() => {
        const message = this.processor.displayAddBancardStatusForWebMobile();
        return message ? { isAdded: this.processor.banCardPayWithNewCardSuccessMsg(), message } : failed;
      }),
    );
  }
}
