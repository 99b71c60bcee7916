/*
 * Loads the usage of a line through a widget loader and derives the heading, texts, actions and
 * footer from the answer. They are all computed from one private signal, so a reload or a failure
 * changes them together. Opening the details leads either to a page of the app or to an outside
 * address, and that address is read again after a stale answer has been reloaded. An answer
 * without data becomes a card with its own icon, purchase section and ways to reach the details.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { getLabel } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { InternetUsage } from '@core/records/consumption';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DetailsService } from '../details.service';
import { GaugeComponent } from '../gauge/gauge.component';
import { screenText, shareLeft } from '../field-texts';
import { outsideAddress, trackNoData, usageNoData } from '../usage-answer';

const PAGE_TITLE = 'Consumo de Internet';
const PURCHASE_SECTION = 'megapack-internet';

/** Shows the line's remaining mobile data. */
@Component({
  selector: 'kelda-internet-usage',
  imports: [GaugeComponent, IonButton, WidgetCardComponent],
  templateUrl: './internet-usage.component.html',
  styleUrl: './internet-usage.component.scss',
})
export class InternetUsageComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly details = inject(DetailsService);
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);
  private readonly webComponents = inject(WebComponentDetailsService);

  protected readonly usage = widgetLoader({
    request: () => this.api.getInternetUsageForUnara(),
    noData: (answer) => this.noDataCard(answer),
    onAnswer: (answer) => trackNoData(this.tracking, answer),
  });

  /**
   * While the loader reports a failure this is undefined, whatever usage.answer() holds. Texts and
   * actions then become undefined too, and the heading gets no title from the back end.
   */
  private readonly answer = computed(() => (this.usage.hasFailed() ? undefined : this.usage.answer()));
  protected readonly heading = computed(() => getLabel(this.answer()?.config?.title, PAGE_TITLE));
  protected readonly actions = computed(() => this.answer()?.config?.actions);
  protected readonly footer = computed(() => screenText(this.answer()?.config?.footer, 'label'));

  protected readonly texts = computed(() => {
    const data = this.answer()?.data;
    if (!data) return undefined;
    const { summaryRemainingValue: left, summaryReservedAmount: total } = data;
    // A remaining value that is shown but has no formatted text reads "0GB", while a hidden or
    // absent one gives an empty text.
    return {
      plan: screenText(data.description, 'formattedValue'),
      share: shareLeft(left, total),
      left: left?.show ? left.formattedValue || '0GB' : '',
      leftLabel: screenText(left, 'label'),
      total: screenText(total, 'label', 'formattedValue'),
      used: screenText(data.summaryUsedValue, 'formattedValue', 'label'),
      end: screenText(data.summaryDateValue, 'label', 'formattedValue'),
    };
  });

  /**
   * Without an outside address, the app's own page opens. Otherwise the steps must keep their
   * order: reload a stale answer, read its address, track the opening, then open it.
   */
  protected async openPage(): Promise<void> {
    if (!this.detailsAddress()) {
      await this.details.openPage(RouteNames.dataConsumptionDetail);
      return;
    }
    // Without an expiry date the answer never counts as stale. The same goes for a date that can't
    // be parsed, because comparing an invalid date gives false.
    const expiry = this.answer()?.expirationDate;
    // Load the usage again if the answer has expired, because its link to the page with details may no longer work.
    const isStale = !!expiry && new Date(expiry) < new Date();
    if (isStale && (await this.usage.load())?.data?.noData) return;
    // The reload may have replaced the answer, so the address found at the start can't be reused.
    // If the reload failed, answer() is undefined, there is no address, and nothing opens.
    const address = this.detailsAddress();
    if (!address) return;
    this.details.trackOpening('Internet VER DETALLES', address);
    // The usage is loaded again only if openOutside resolves to a truthy value.
    if (await this.details.openOutside(address, PAGE_TITLE)) await this.usage.load();
  }

  protected openDetailWebComponent(): void {
    void this.webComponents.showDetailWebComponentBtnClick(this.actions()?.showDetailWebComponent ?? {});
  }

  protected openOffersPage(): void {
    void this.paymentRoutes.navigateToComprar(PURCHASE_SECTION);
  }

  /**
   * An action of type "button" gives no address even if it has an externalUrl, so openPage then
   * chooses the app's page. An empty externalUrl counts as none.
   */
  private detailsAddress(): string | undefined {
    const action = this.actions()?.showDetail;
    return (action?.type !== 'button' && action?.externalUrl) || undefined;
  }

  private noDataCard(answer: InternetUsage) {
    const { showDetail, showDetailWebComponent } = answer.config?.actions ?? {};
    return usageNoData(answer, {
      icon: { src: 'assets/imgs/internet-no-data.png', width: 27, height: 22 },
      purchase: PURCHASE_SECTION,
      details: {
        externalUrl: outsideAddress(showDetail),
        webViewTitle: PAGE_TITLE,
        url: `${this.details.currentPath()}/${RouteNames.dataConsumptionDetail}`,
      },
      showsWebComponent: this.webComponents.isShowDetailWebComponent(showDetailWebComponent),
    });
  }
}
