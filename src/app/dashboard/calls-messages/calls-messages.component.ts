/*
 * Serves calls and messages with one widget, in which `isFor` selects the texts, the details page,
 * the list of balances and the section for purchases. `usage` loads the answer, and the heading,
 * buckets and buttons are computed from it, so one new load refreshes them all. An answer may also
 * hide the widget or lead to a card for missing data, which has its own links.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { getLabel, listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { UsageBalances, UsageKind } from '@core/records/consumption';
import { SETTINGS } from '@core/settings';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { BucketComponent } from '../bucket/bucket.component';
import { usageBucket } from '../bucket/bucket';
import { DetailsService } from '../details.service';
import { outsideAddress, trackNoData, usageNoData } from '../usage-answer';

/**
 * The keys must match the values of `isFor`, which looks up its entry here. `pageTitle` is a
 * translation key that is translated on use, while `failure` goes to the loader as it stands.
 */
const kinds = {
  callData: {
    page: RouteNames.callConsumptionDetail,
    pageTitle: 'USAGEDETAILS.DETAILTITLECALL',
    failure: 'CALL_SMS_ERROR.CALL',
    noDataIcon: { src: 'assets/imgs/call-no-data.png', width: 17, height: 30 },
  },
  messageData: {
    page: RouteNames.msgConsumptionDetail,
    pageTitle: 'USAGEDETAILS.DETAILTITLESMS',
    failure: 'CALL_SMS_ERROR.SMS',
    noDataIcon: { src: 'assets/imgs/message-no-data.png', width: 24, height: 19 },
  },
} as const;

/** Shows the remaining minutes or the remaining messages of the line. */
@Component({
  selector: 'kelda-calls-messages',
  imports: [BucketComponent, IonButton, WidgetCardComponent],
  templateUrl: './calls-messages.component.html',
})
export class CallsMessagesComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly details = inject(DetailsService);
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly webComponents = inject(WebComponentDetailsService);

  readonly title = input('');
  /**
   * Angular sets a required input only after the constructor has run, and reading it earlier
   * throws an error. The code below therefore reads it inside functions and computed values.
   */
  readonly isFor = input.required<UsageKind>();
  readonly icon = input('');

  private readonly kind = computed(() => kinds[this.isFor()]);

  /**
   * "hide" removes the whole widget, and any other answer goes to `noDataCard`. `onAnswer` also
   * runs for a hidden widget, so that this is still reported.
   */
  protected readonly usage = widgetLoader({
    request: () => this.api.getMinutesAndMessagesData(this.isFor()),
    failureText: () => this.kind().failure,
    noData: (answer) => (answer.data?.noData?.value === 'hide' ? 'hide' : this.noDataCard(answer)),
    onAnswer: (answer) => trackNoData(this.tracking, answer),
  });

  protected readonly heading = computed(() => getLabel(this.usage.answer()?.config?.title, this.title()));
  /**
   * One answer can contain both lists, so the one that doesn't belong to this widget is ignored.
   * Before the first answer both are undefined, and there are no buckets.
   */
  protected readonly buckets = computed(() => {
    const { voiceBalance, smsBalance } = this.usage.answer()?.data ?? {};
    const balances = this.isFor() === 'callData' ? voiceBalance : smsBalance;
    return listOf(balances).map((balance) => usageBucket(balance, this.country));
  });

  /**
   * At most one of the two detail links remains. A usable web component wins, and `details` is
   * then undefined even if the back end wants it shown.
   */
  protected readonly actions = computed(() => {
    const { showDetail, purchase, showDetailWebComponent } = this.usage.answer()?.config?.actions ?? {};
    const webComponent = this.webComponents.isShowDetailWebComponent(showDetailWebComponent)
      ? showDetailWebComponent
      : undefined;
    return {
      webComponent,
      details: showDetail?.show && !webComponent ? showDetail : undefined,
      purchase: purchase?.show ? purchase : undefined,
    };
  });

  protected openWebComponent(): void {
    void this.webComponents.showDetailWebComponentBtnClick(this.actions().webComponent ?? {});
  }

  /**
   * Without an outside address, the app's own page opens and nothing else happens. With one, the
   * opening is tracked first, then the address opens under a translated title.
   */
  protected async openUsageDetailsPage(): Promise<void> {
    const address = outsideAddress(this.actions().details);
    if (!address) {
      await this.details.openPage(this.kind().page, this.pageQuery());
      return;
    }
    this.details.trackOpening(`${this.title()} VER DETALLES`, this.country === 'GT' ? `postpago${address}` : address);
    const hasReturned = await this.details.openOutside(address, this.translate.instant(this.kind().pageTitle));
    // The balances on screen may be out of date after the visit, so they are loaded again once the
    // user is back.
    if (hasReturned) await this.usage.load();
  }

  /**
   * Colombia uses "minutos" for calls and messages alike. This exception applies only to the
   * button beside the balances, because `noDataCard` calls `purchaseSection` directly.
   */
  protected navigateToComprar(): void {
    void this.paymentRoutes.navigateToComprar(this.country === 'CO' ? 'minutos' : this.purchaseSection());
  }

  /**
   * Messages use the section for minutes, while calls have one of their own. In PA that gives
   * "minutes-sms" for messages and "roaming" for calls.
   */
  private purchaseSection(): string {
    const { calls, minutes } = countryRules[this.country].sections;
    return this.isFor() === 'callData' ? calls : minutes;
  }

  /**
   * Tells the details page where to return to and which kind to show, for example
   * "/movil/consumos" and "llamadas".
   */
  private pageQuery() {
    return { previousRoute: this.details.currentPath(), data: this.kind().page };
  }

  /**
   * Works on the answer it is given rather than on `usage.answer()`, because the loader calls it
   * to judge that answer.
   */
  private noDataCard(answer: UsageBalances) {
    const { showDetail, showDetailWebComponent } = answer.config?.actions ?? {};
    const { page, pageTitle, noDataIcon } = this.kind();
    // The outside address is passed on only in countries whose rules say `unified`. Elsewhere the
    // card gets just the page below the current path, even if the answer contains an address.
    return usageNoData(answer, {
      icon: noDataIcon,
      purchase: this.purchaseSection(),
      details: {
        externalUrl: countryRules[this.country].unified ? outsideAddress(showDetail) : undefined,
        webViewTitle: this.translate.instant(pageTitle),
        url: `${this.details.currentPath()}/${page}`,
        queryParam: this.pageQuery(),
      },
      showsWebComponent: this.webComponents.isShowDetailWebComponent(showDetailWebComponent),
    });
  }
}
