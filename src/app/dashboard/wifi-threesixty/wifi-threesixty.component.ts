/*
 * Loads a description with an optional action and shows both in a widget card. The loader holds
 * the answer, and the heading, the text and the button are derived from it, so they follow each
 * new answer. A click passes the action's address and the title to the browser service.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { SegmentService } from '@core/analytics/segment.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { getLabel } from '@core/format/values';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';

/** Describes the operator's Wi-Fi for homes, with a button that opens a web page about it. */
@Component({
  selector: 'kelda-wifi-threesixty',
  imports: [IonButton, WidgetCardComponent],
  template: `
    <kelda-widget-card [loader]="wifi" [heading]="heading()" headingId="activeSubTitle">
      <div class="description" [innerHTML]="wifi.answer()?.config?.description"></div>
      @if (service(); as service) {
        <div class="card-actions">
          <ion-button id="reloadLabel" class="tonal" (click)="openWebView()">{{
            service.label || 'VER DETALLES'
          }}</ion-button>
        </div>
      }
    </kelda-widget-card>
  `,
  styles: `
    .description {
      overflow-wrap: anywhere;
    }
  `,
})
export class WifiThreesixtyComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly browser = inject(BrowserService);
  private readonly segment = inject(SegmentService);

  protected readonly wifi = widgetLoader({
    request: () => this.api.getWifi360Data(this.segment.getAnonymousId()),
    // An answer without a configuration is treated like one marked 'hide', because heading, text
    // and button all come from the configuration.
    noData: ({ data, config }) => (data?.noData?.value === 'hide' || !config ? 'hide' : undefined),
    failureText: () => 'En este momento no podemos obtener la información de tu Wi-Fi. Inténtalo de nuevo más tarde.',
    hidesOnFailure: true,
  });

  protected readonly heading = computed(() => getLabel(this.wifi.answer()?.config?.title));
  /**
   * Returns the whole action or undefined, so that the template can test and name it in one step.
   * An action that is marked as shown but has an empty address gives no button.
   */
  protected readonly service = computed(() => {
    const service = this.wifi.answer()?.config?.actions?.iframe;
    return service?.show && service.url ? service : undefined;
  });

  protected openWebView(): void {
    const title = this.wifi.answer()?.config?.title?.value ?? '';
    // The empty address is there for the type: the button exists only while `service` has a value.
    void this.browser.openBrowser(this.service()?.url ?? '', title, undefined, true);
  }
}
