/*
 * Shows the stored cards, lets the user delete one and starts the registration of a new one.
 * Depending on the country, a new card is entered on a page of the app or in a window of the card
 * processor. Deletions and finished registrations go through `reload`, which also makes the
 * overlapping list of payment methods load again. After a deletion, the reloaded list is part of
 * the evidence for the message that the user sees.
 */
import { Component, DestroyRef, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { CREDIT_CARDS_JOURNEY } from '@core/analytics/journeys';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { failureText } from '@core/api/failure-text';
import { isRefusal, hadNoEffect, requireNotRefused } from '@core/api/verdict';
import { EventEmitService } from '@core/events/event-emit.service';
import { listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { StoredCard } from '@core/records/cards';
import { DataService } from '@core/state/data.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { cardNumberOf, expiryText } from '../card-step/card-step-rules';
import { CardRegistrationService } from '../stored-methods/card-registration.service';
import { StoredMethodComponent } from '../stored-methods/stored-method.component';
import { reloadWithOverlappingLists } from '../stored-methods/overlapping-lists';
import { cardsPageView } from './cards-page-view';

const NOT_LOADED = 'En este momento no podemos obtener tus tarjetas, intente de nuevo más tarde.';
const DELETED = 'Se ha eliminado la tarjeta';
const NOT_DELETED = 'No podemos eliminar una nueva tarjeta en este momento, intente de nuevo más tarde.';

/** Widget with the user's stored cards. It is hidden in a session without a password. */
@Component({
  selector: 'kelda-manage-card',
  imports: [CreditCardInfoPipe, IonButton, StoredMethodComponent, WidgetCardComponent],
  templateUrl: './manage-card.component.html',
  styleUrl: '../stored-methods/stored-methods.scss',
})
export class ManageCardComponent {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(CardsApiService);
  private readonly data = inject(DataService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(DestroyRef);
  private readonly registrations = inject(CardRegistrationService);
  private readonly segment = inject(SegmentService);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly settings = inject(SETTINGS);
  private readonly usesProcessor = countryRules[this.settings.countryCode].cards.storedBy === 'processor';

  /**
   * Waits for the outcome of the latest card processor window. It is kept so that the next attempt
   * can cancel it.
   */
  private registration?: Subscription;
  protected readonly isHidden = inject(TokensService).isHEOTPUserLoggedIn();
  protected readonly cards = widgetLoader({
    request: () => {
      // The page view is reported with each request for the list, so a reload after a change
      // reports it again.
      this.segmentPageTrack();
      return this.api.getAllCardsForUnaraCountry(this.accountType);
    },
    failureText: () => NOT_LOADED,
  });
  /**
   * Must come after `cards`, because the function takes `load` from it at once. It must also run
   * while the component is being created, since it injects a service and ties its subscription to
   * the component's life.
   */
  private readonly reload = reloadWithOverlappingLists(this.cards);

  protected readonly config = computed(() => this.cards.answer()?.config);
  /**
   * Empty unless the configuration both asks for a title and contains one.
   */
  protected readonly title = computed(() => (this.config()?.title?.show && this.config()?.title?.value) || '');
  protected readonly allCards = computed(() => listOf(this.cards.answer()?.data?.tokenizedCards));
  /**
   * Only the first configured action is used. It is undefined if there are none.
   */
  protected readonly addAction = computed(() => listOf(this.config()?.actions)[0]);
  protected readonly expiryText = expiryText;
  protected readonly cardNumberOf = cardNumberOf;

  protected addCard(): void {
    if (this.usesProcessor) return void this.addTokenizeCardForBancard();
    // Load the key that encrypts card data before the page for a new card opens. If that fails, the page loads the key
    // itself.
    this.api.getPublicKey(2).catch(() => undefined);
    void this.navigator.forward(this.tabs.pathUnderTab(RouteNames.addCard));
  }

  /**
   * Asks for confirmation, deletes the card, reloads the list and only then chooses a message. A
   * failure is kept in `problem` instead of being shown at once, because the reloaded list may
   * prove that the card is gone.
   */
  protected async deleteSelectedCard(card: StoredCard): Promise<void> {
    if (!(await this.confirms(card))) return;
    const { expirationMonth: month, expirationYear: year, tokenizedCardId } = card;
    this.tracking.segmentTrack('Delete Credit Card Selected', {
      card_type: 'Credit',
      card_expire_date: `${month?.formattedValue}/${year?.formattedValue}`,
      ...CREDIT_CARDS_JOURNEY,
    });
    const id = tokenizedCardId?.value ?? '';
    let message: string | undefined;
    let problem: unknown;
    try {
      const answer = await this.loading.during('manage-card-2', () =>
        this.api.deleteCardForUnaraCountry(id, this.accountType),
      );
      // An answer that is undefined ends the method without a reload or a message.
      if (!requireNotRefused(answer)) return;
      // An answer without data doesn't prove the deletion, so the message stays undefined and the
      // reloaded list has to decide.
      message = answer?.data ? answer.config?.message || DELETED : undefined;
    } catch (failure) {
      problem = failure;
    }
    // Reload the list even if the back end has refused to delete the card, because the user may have deleted it in
    // another browser tab.
    const list = await this.reload();
    // If the answer to the deletion was lost, the reloaded list shows whether the card still exists.
    const isListed = !list || listOf(list.data?.tokenizedCards).some((left) => left.tokenizedCardId?.value === id);
    // Without a message from the back end, success requires a reloaded list that lacks the card. A
    // failed reload counts as still listed. For example, if the answer for card B is lost and the
    // new list holds only card A, the user reads that B was deleted. If the request had no effect,
    // a missing card isn't presented as its success.
    if (message || (!isListed && !hadNoEffect(problem))) this.eventEmit.showAlert(message || DELETED, 'success');
    else if (hadNoEffect(problem) || isRefusal(problem)) this.deleteCardFailure(problem);
    else this.eventEmit.showAlert(this.textOf(problem, NOT_DELETED), 'error');
  }

  private async addTokenizeCardForBancard(): Promise<void> {
    this.eventEmit.hideAlert();
    // Outcomes of all windows opened from here arrive under the same event name. If an earlier
    // subscription were still waiting, one event would reload the list and show the message twice.
    this.registration?.unsubscribe();
    try {
      const outcome = await this.registrations.registerNew('fromManageCardComponent');
      // The outcome is undefined if the user didn't open the window, and then nothing is shown.
      // `takeUntilDestroyed` is given the `DestroyRef` because there is no injection context left
      // after the `await`.
      this.registration = outcome?.pipe(takeUntilDestroyed(this.page)).subscribe(async ({ isAdded, message }) => {
        // The list is reloaded after a failed registration too, and the message waits until that
        // has finished.
        await this.reload();
        this.eventEmit.showAlert(message, isAdded ? 'success' : 'error');
      });
    } catch (failure) {
      this.eventEmit.showAlert(this.textOf(failure, 'ERROR_MESSAGES.ADD_CARD_ERROR'), 'error');
    }
  }

  private confirms(card: StoredCard): Promise<boolean> {
    // If `cardNumberOf` gives "1234", the header ends in "Tarjeta 1234?". If it gives an empty
    // text, `trim` removes the blank before the question mark.
    return this.alerts.confirms({
      header: `${`¿Estás seguro que quieres eliminar tu Tarjeta ${cardNumberOf(card)}`.trim()}?`,
      message:
        'No podrás utilizarla para futuros pagos y tendrás que ingresar nuevamente toda la información. ' +
        'Esta opción no puede deshacerse.',
      no: 'CANCELAR',
      yes: 'BORRAR',
      deletes: true,
    });
  }

  /**
   * Used when the card was certainly not deleted. The same text appears in an alert and in a
   * dialog whose single button just closes it.
   */
  private deleteCardFailure(failure: unknown): void {
    const text = this.textOf(failure, NOT_DELETED);
    this.eventEmit.showAlert(text, 'error');
    void this.alerts.presentCustomAlert('¡No puedes eliminar este método de pago!', text, [
      { text: 'CANCELAR', role: 'cancel' },
    ]);
  }

  private textOf(failure: unknown, usual: string): string {
    // The text can be a translation key or a finished Spanish sentence such as `NOT_DELETED`. By
    // default, ngx-translate returns a text unchanged if it has no translation for it.
    return this.translate.instant(failureText(failure, usual));
  }

  private segmentPageTrack(): void {
    const account = this.data.selectedAccount();
    // Without a selected account there is nothing to describe, so no page view is set.
    if (!account) return;
    const page = {
      ...cardsPageView(account),
      version: this.settings.appVersion,
      tab_position: this.tabs.selectedTabNumber(),
    };
    this.segment.setPage(this.tracking.appendPlanIdSegmentTrackProperties(page, 'page'));
  }

  private get accountType() {
    // Read again for each request, so a list or deletion uses the account type selected at that
    // moment, or "home" if there is none.
    return this.accounts.selectedAccountType() ?? 'home';
  }
}
