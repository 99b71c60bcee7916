import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { failureText } from '@core/api/failure-text';
import { hadNoEffect, requireNotRefused } from '@core/api/verdict';
import { DataEventsService } from '@core/events/data-events.service';
import { type AlertKind, EventEmitService } from '@core/events/event-emit.service';
import { RouteNames } from '@core/names/routes';
import type { PaymentSubscriptionsResponse, SubscriptionAccount } from '@core/records/subscriptions';
import { previousSubscriptionWompiAccounts } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ownPageName } from '@core/ui/own-page';
import { followCardLink } from '@shared/widget-host/card-link';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { expiryText } from '../card-step/card-step-rules';
import { StoredMethodComponent } from '../stored-methods/stored-method.component';
import { reloadWithOverlappingLists } from '../stored-methods/overlapping-lists';
import { subscriptionChoiceHandOver } from './hand-overs';
import { NewSubscriptionService } from './new-subscription.service';
import {
  brandOf,
  accountsOf,
  getAllowedPaymentSubscriptionsMethods,
  getSubscriptionIcon,
  getWompiSubscriptionCount,
  iconOf,
  idOf,
  nameOf,
} from './subscriptions';

const DELETED = 'Se ha eliminado el método de pago';

/** Widget with the cards and paying accounts that the user has stored for the bills of the selected account. */
@Component({
  selector: 'kelda-manage-payment-subscription',
  imports: [IonButton, StoredMethodComponent, WidgetCardComponent],
  templateUrl: './manage-payment-subscription.component.html',
  styleUrls: ['../stored-methods/stored-methods.scss', './manage-payment-subscription.component.scss'],
})
export class ManagePaymentSubscriptionComponent {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(CardsApiService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly newSubscription = inject(NewSubscriptionService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  private readonly pageName = ownPageName();

  protected readonly subscriptions = widgetLoader({
    request: () => {
      this.newSubscription.track('Payment Subscription Card Loaded');
      return this.api.getSubscriptions();
    },
    noData: ({ data }) => (data?.noData?.value === 'hide' ? 'hide' : undefined),
    onAnswer: (answer) => this.checkPreviousSubscriptionAndDisplayStatus(answer),
  });
  private readonly reload = reloadWithOverlappingLists(this.subscriptions);

  protected readonly config = computed(() => this.subscriptions.answer()?.config);
  protected readonly list = computed(() => accountsOf(this.subscriptions.answer()));
  protected readonly methods = computed(() => getAllowedPaymentSubscriptionsMethods(this.subscriptions.answer()));
  protected readonly getSubscriptionIcon = getSubscriptionIcon;
  protected readonly iconOf = iconOf;
  protected readonly brandOf = brandOf;
  protected readonly nameOf = nameOf;
  protected readonly idOf = idOf;
  protected readonly expiryText = expiryText;

  constructor() {
    this.dataEvents
      .getDataEvent('add_payment_subscription_card')
      .pipe(takeUntilDestroyed())
      .subscribe((notice) => {
        const [message, type] = notice ?? [];
        if (!message || !type) return;
        this.dataEvents.setDataEvent('add_payment_subscription_card', null);
        if (message !== 'asyncWompi') this.tell(message, type);
        if (type === 'success') void this.reload();
      });
    followCardLink(
      'DEEPLINK_SUBSCRIPTION',
      ({ selectedPaymentMethodName }) => void this.addSubscriptionCard({ selectedPaymentMethodName }),
      () => this.subscriptions.answer() !== undefined,
    );
  }

  /**
   * Adds a card or a paying account for later bills. Opens the page for choosing the payment method, unless the back
   * end offers only one. `asked` contains the method that a deep link has named.
   */
  protected async addSubscriptionCard(asked: object = {}): Promise<void> {
    this.newSubscription.track('Add Payment Subscription Clicked');
    const answer = this.subscriptions.answer();
    const [method, ...others] = this.methods();
    if (!answer || !method) return;
    if (others.length) {
      const handOver = subscriptionChoiceHandOver.of({ ...asked, subscriptionsData: answer });
      await this.navigator.forward(this.tabs.pathUnderTab(RouteNames.choose_subcription), handOver);
      return;
    }
    try {
      await this.newSubscription.start(method, answer, 'fromManageSubscriptionComponent');
    } catch (failure) {
      this.tell(failureText(failure, 'ERROR_MESSAGES.ADD_CARD_ERROR'), 'error');
    }
  }

  protected async removeSubscriptionCard(account: SubscriptionAccount): Promise<void> {
    this.newSubscription.track('Delete Payment Subscription Clicked');
    if (!(await this.confirms(account))) return this.newSubscription.track('Delete Payment Subscription Canceled');
    this.newSubscription.track('Delete Payment Subscription Submitted');
    const id = idOf(account);
    const type = this.accounts.selectedAccountType() ?? 'home';
    try {
      const removal = this.loading.during('manage-payment-sub-2', () => this.api.deleteSubscription(id, type));
      const answer = requireNotRefused(await removal);
      this.newSubscription.track('Delete Payment Suscriptions Succeeded');
      await this.reload();
      if (answer) this.tell(answer.config?.message || DELETED, 'success');
    } catch (failure) {
      this.newSubscription.track('Delete Payment Subscription Failed');
      // Reload the list even if the back end has refused to remove the card or paying account, because the user may
      // have removed it in another browser tab.
      const list = await this.reload();
      // If the answer to the removal was lost, the reloaded list shows whether the card or paying account is still
      // stored.
      const isGone = !hadNoEffect(failure) && list && !accountsOf(list).some((left) => idOf(left) === id);
      this.tell(isGone ? DELETED : failureText(failure), isGone ? 'success' : 'error');
    }
  }

  private confirms(account: SubscriptionAccount): Promise<boolean> {
    const { title, description, options } = this.config()?.deleteConfirmation ?? {};
    const about = [description, account.cardBrand?.formattedValue, nameOf(account)].filter(Boolean).join(' ');
    return this.alerts.confirms({
      header: title ?? '',
      message: `${about}?`,
      no: options?.cancel?.label || 'CANCELAR',
      yes: options?.confirm?.label || 'BORRAR',
      deletes: true,
    });
  }

  /**
   * Shows a message if a Bancolombia account was added. The bank's page doesn't report that, so this method compares
   * the number of accounts before and after the visit to that page.
   */
  private checkPreviousSubscriptionAndDisplayStatus(answer: PaymentSubscriptionsResponse): void {
    const previous = previousSubscriptionWompiAccounts.get();
    previousSubscriptionWompiAccounts.remove();
    if (previous !== undefined && Number(previous) < getWompiSubscriptionCount(answer)) {
      this.tell('NEQUI_PAYMENT.ADD_CARD_SUCCESS', 'success');
    }
  }

  /**
   * Shows a message in the banner of the page with this widget, even if that page isn't open yet. `text` can be a
   * translation key.
   */
  private tell(text: string, type: AlertKind): void {
    this.eventEmit.showAlert(this.translate.instant(text), type, this.pageName);
  }
}
