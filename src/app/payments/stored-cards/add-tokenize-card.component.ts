/*
 * Loads the form for a new card when the page is created, then stores the card that the customer
 * submits. The key is fetched first, the card is added with it, and only a real answer leads away
 * from the page. A flag from the page that opened this one decides which form is requested, which
 * list the customer returns to and which event announces the new card. Both results take into
 * account that the customer may have left the page while the request was running.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CardsApiService } from '@core/api/cards-api.service';
import { CARD_ADDED } from '@core/browser/card-processor.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { HeaderService } from '@core/events/header.service';
import { ComponentName } from '@core/names/components';
import { type OpenOrder, openOrderOf } from '@core/payment-flow/open-order';
import type { AddCardAnswer } from '@core/records/cards';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { trackInView } from '@core/ui/page-entry';
import { AlertComponent } from '@shared/alert/alert.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { cancelAction, newCardLabel } from '../card-step/card-step-rules';
import { AddTokenizeBodyComponent } from '../new-card/add-tokenize-body.component';
import type { TypedCard } from '../new-card/new-card-form';
import { addCardHandOver } from '../subscriptions/hand-overs';
import { AddCardService } from './add-card.service';

/**
 * Page that stores a new card for later payments. If it was opened from the list of payment methods for the account's
 * bills, the card will pay these bills.
 */
@Component({
  selector: 'kelda-add-tokenize-card',
  imports: [
    AddTokenizeBodyComponent,
    AlertComponent,
    NavigateBackComponent,
    OutlineComponent,
    PaymentStepComponent,
    TranslatePipe,
  ],
  templateUrl: './add-tokenize-card.component.html',
})
export class AddTokenizeCardComponent implements ViewWillEnter {
  private readonly api = inject(CardsApiService);
  private readonly cards = inject(AddCardService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly dataEvents = inject(DataEventsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  private readonly isInView = trackInView();
  /**
   * Read once, when the page is created. A missing hand-over counts as false, which means the
   * ordinary list of stored cards.
   */
  private readonly addSubscriptionFlow = this.navigator.received(addCardHandOver)?.addSubscriptionFlow === true;
  /**
   * Set from the first press until the attempt has ended, so that a second press can't store the
   * card twice.
   */
  private isAdding = false;

  protected readonly title = 'Método de pago';
  protected readonly isLoading = signal(true);
  protected readonly form = signal<OpenOrder | undefined>(undefined);
  protected readonly fields = computed(() => {
    const fields = this.form()?.newCardForm;
    // Remove the checkboxes for storing the card and for automatic payment, because this page always stores the card
    // and pays no bill.
    return fields && { ...fields, rememberCard: undefined, enrollMe: undefined };
  });
  /**
   * Until the form has loaded, or if it couldn't be loaded, the label and the cancel action are
   * derived from an empty set of actions.
   */
  protected readonly submitLabel = computed(() => newCardLabel(this.form()?.config.actions ?? {}, false));
  protected readonly cancel = computed(() => cancelAction(this.form()?.config.actions ?? {}));

  constructor() {
    void this.load();
  }

  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title);
  }

  protected async load(): Promise<void> {
    this.isLoading.set(true);
    // A failed request becomes an undefined answer. The form is then undefined too, and the
    // loading state still ends.
    const answer = await this.api.getNewCardForm({ isSubscription: this.addSubscriptionFlow }).catch(() => undefined);
    this.form.set(answer && openOrderOf(answer, this.country));
    this.isLoading.set(false);
  }

  protected async addCard(card: TypedCard): Promise<void> {
    if (this.isAdding) return;
    this.isAdding = true;
    this.alert().hideAlert();
    // Holds the text for the step that is running. A failure while the key loads shows this
    // general text. Once the key request has finished, the text about adding the card replaces it.
    let problem = 'ERROR_MESSAGES.DEFAULT_ERROR_MSG';
    try {
      const answer = await this.loading.during('add-tokenize-body-2', async () => {
        const key = await this.cards.key();
        problem = 'ERROR_MESSAGES.ADD_CARD_ERROR';
        // Without a key, `add` isn't called and the result is falsy, so no card data leaves the
        // page.
        return key && this.cards.add(card, key);
      });
      // The answer is undefined if the session ended during the request. The customer then stays
      // here and no success is announced.
      if (answer) await this.leave(answer);
    } catch {
      const text = this.translate.instant(problem);
      // The alert inside the page can't be seen once the customer has left it, so the text is then
      // sent as an event instead.
      if (this.isInView()) this.alert().show('error', text);
      else this.eventEmit.showAlert(text, 'error');
    } finally {
      this.isAdding = false;
    }
  }

  /**
   * Tells the customer that the card was added. Also returns to the list that opened this page, unless the customer has
   * already left the page.
   */
  private async leave({ data }: AddCardAnswer): Promise<void> {
    // Empty if the answer to the request was lost and the card was found in the list of stored
    // cards, because `add` then returns an empty object.
    const number = data?.tokenizedCard?.formattedValue ?? '';
    const isInView = this.isInView();
    if (this.addSubscriptionFlow) {
      const list = `/${this.tabs.getTabByComponentName(ComponentName.ManageSubscriptionComp)}`;
      if (isInView) await this.navigator.backTo(list);
      // The event carries the text and its kind. With the number "1234" the text ends in " 1234".
      // Without a number, `trim` removes the blank that would be left at the end.
      this.dataEvents.setDataEvent('add_payment_subscription_card', [`${CARD_ADDED} ${number}`.trim(), 'success']);
      return;
    }
    // Lists that use `reloadWithOverlappingLists` load again on this event. It is sent even if the
    // customer has left the page, because the stored cards have changed either way.
    this.dataEvents.setDataEvent('add_card', 'add_card');
    if (isInView) await this.navigator.backTo(this.tabs.pathUnderTab());
    // Waits for the navigation, if there is one, so that the message appears over the list and not
    // over this page.
    this.eventEmit.showAlert(CARD_ADDED, 'success');
  }
}
