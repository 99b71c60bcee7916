import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { getEventTypeValue } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { hadNoEffect, requireNotRefused } from '@core/api/verdict';
import { RenewalsApiService } from '@core/api/renewals-api.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { getFormattedValue, getLabel, isOffered, listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { ActiveSubscription, ActiveSubscriptions } from '@core/records/renewals';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { noDataCard, noDataMessage } from '@shared/error-card/no-data-card';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader, withData } from '@shared/widget-host/widget-loader';

const icon = { src: 'assets/imgs/suscripciones-no-data.png', width: 24, height: 31 };

/** Lists the offers that the line has subscribed to. Each subscription can be cancelled. */
@Component({
  selector: 'kelda-active-subscription',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './active-subscription.component.html',
  styleUrl: './active-subscription.component.scss',
})
export class ActiveSubscriptionComponent {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(RenewalsApiService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly section = countryRules[this.country].sections.subscriptions;

  protected readonly subscriptions = widgetLoader({
    request: async () => withData(await this.api.getActiveSubscriptions()),
    noData: (answer) => this.noDataNotice(answer),
    failureText: (failure) => this.reasonIn(failure) || 'ACTIVESUBS.ERROR_MESSAGE_GET',
    onAnswer: (answer) => this.reportNoData(answer),
  });
  private readonly config = computed(() => this.subscriptions.answer()?.config);
  protected readonly title = computed(() => getLabel(this.config()?.title));
  protected readonly list = computed(() => listOf(this.subscriptions.answer()?.data?.products));
  protected readonly canUnsubscribe = computed(() => isOffered(this.config()?.actions?.unsubscribe));
  protected readonly purchase = computed(() => {
    const action = this.config()?.actions?.purchase;
    return action?.show ? action.label || 'COMPRAR' : undefined;
  });

  protected buy(): void {
    void this.routes.navigateToComprar(this.section);
  }

  protected async onDelete(subscription: ActiveSubscription): Promise<void> {
    const isSure = await this.alerts.confirms({
      header: `${this.translate.instant('ACTIVESUBS.ALERTHEADER1')} ${this.nameOf(subscription)}`,
      message: 'ACTIVESUBS.ALERTHEADER2',
      no: 'ACTIVESUBS.BTNTITLE2',
      yes: 'ACTIVESUBS.BTNTITLE1',
      deletes: true,
    });
    if (!isSure) return;
    try {
      const text = await this.loading.during('active-subscription-1', () => this.deleteSubscription(subscription));
      if (text !== undefined)
        this.eventEmit.showAlert(text || this.translate.instant('ACTIVESUBS.SUCCESSMSG1'), 'success');
    } catch (failure) {
      const text = failureText(failure, 'ACTIVESUBS.ERROR_MESSAGE');
      this.eventEmit.showAlert(this.translate.instant(text), 'error');
    }
  }

  protected nameOf(subscription: ActiveSubscription): string {
    return String(getFormattedValue(subscription, 'offerName'));
  }

  /**
   * Cancels a subscription. Returns the text to show, or undefined if the session has ended meanwhile. Rejects if the
   * subscription continues.
   */
  private async deleteSubscription(subscription: ActiveSubscription): Promise<string | undefined> {
    let problem: unknown;
    let text = '';
    try {
      const answer = await this.api.unsubscribe(subscription);
      if (!answer) return undefined;
      text = answer.data?.result?.formattedValue ?? '';
      // Any other answer is a success, even if the line keeps the offer until the end of the cycle.
      requireNotRefused(text ? { ...answer, message: text } : answer);
    } catch (failure) {
      problem = failure;
    }
    // Load the line's subscribed offers even if the back end has refused to cancel this one, because the customer may
    // have cancelled it in another browser tab.
    const list = await this.subscriptions.load();
    // If the back end hasn't answered the cancellation, the loaded subscriptions tell whether this one has ended.
    const id = getFormattedValue(subscription, 'offerId');
    const isLeft = listOf(list?.data?.products).some((left) => getFormattedValue(left, 'offerId') === id);
    if (hadNoEffect(problem) || (problem && (isLeft || !list))) throw problem;
    return text;
  }

  private noDataNotice(answer: ActiveSubscriptions) {
    const { show, label: name } = answer.config?.actions?.purchase ?? {};
    const button = { show, name, value: this.section };
    const isEmpty = !listOf(answer.data?.products).length;
    return noDataCard(answer, { icon, message: 'Aún no tienes suscripciones activas.', button }, isEmpty);
  }

  /**
   * Returns the reason that Colombia's back end sends if the subscriptions can't be loaded. Other countries show a
   * default text.
   */
  private reasonIn(failure: unknown): string | null | undefined {
    const { error } = failure as { error?: ActiveSubscriptions | null };
    return this.country === 'CO' ? error?.config?.message?.label : undefined;
  }

  private reportNoData(answer: ActiveSubscriptions): void {
    const { data, config } = answer;
    if (!data?.noData) return;
    const { value } = data.noData;
    const fields = {
      error_event: value,
      message: `${config?.title?.value ?? ''} - ${noDataMessage(answer)}`,
      event_type: getEventTypeValue(value),
    };
    this.tracking.segmentTrack('Message Displayed', fields);
  }
}
