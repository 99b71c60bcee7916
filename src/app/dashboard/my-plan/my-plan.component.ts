/*
 * Requests the plan of a mobile line and computes from the answer's data and configuration what
 * the template shows. Contents and charges become rows of label, text and element ids through one
 * helper, which drops empty rows. The links for help and for changing the plan exist only if the
 * back end shows them and gives an address. Opening either goes through the browser service, but
 * only a plan change is tracked.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { getLabel, listOf } from '@core/format/values';
import type { BackendValue } from '@core/records/backend';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DetailsService } from '../details.service';
import { noDataCard } from '@shared/error-card/no-data-card';
import { screenText } from '../field-texts';

const PHONE = { src: 'assets/imgs/call-no-data.png', width: 17, height: 30 };

/**
 * Shows the plan of a mobile line: its contents, its monthly cost, and links to change it or to read about the bill.
 */
@Component({
  selector: 'kelda-my-plan',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './my-plan.component.html',
  styleUrl: './my-plan.component.scss',
})
export class MyPlanComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly browser = inject(BrowserService);
  private readonly client = inject(KeldaApiService);
  private readonly details = inject(DetailsService);

  protected readonly plan = widgetLoader({
    request: () => this.api.getMyPlanDataUnaraMobile(),
    // An answer without any data hides the widget, while one with data is left to noDataCard to
    // judge.
    noData: (answer) => (answer.data ? noDataCard(answer, { icon: PHONE }) : 'hide'),
    failureText: () => 'En este momento no podemos obtener información de tu plan. Inténtalo de nuevo más tarde',
    onFailure: (failure) => {
      // This is a plain string, so the names in braces are passed on literally and not replaced
      // here.
      const endpoint = '{DRUPAL_SERVER_URL}/api/v2.0/mobile/plans/subscribers/{accountNumber}/current';
      this.client.getSegmentObject(failure, 'myplan_data_failed', endpoint);
    },
  });

  private readonly data = computed(() => this.plan.answer()?.data);
  private readonly config = computed(() => this.plan.answer()?.config);
  protected readonly heading = computed(() => getLabel(this.config()?.title, 'Mi plan'));
  protected readonly name = computed(() => screenText(this.data()?.planName, 'formattedValue'));

  protected readonly contents = computed(() => {
    const data = this.data();
    const products = listOf(data?.productOfferingList);
    // The rows keep this order: account state, products, billing cycle, end date. All products
    // share the same pair of ids.
    return rowsOf(
      { value: data?.accountState, textId: 'internet' },
      ...products.map((value) => ({ value, labelId: 'itemLabel', textId: 'itemformattedValue' })),
      { value: data?.billingCycle, labelId: 'billingCycleLabel', textId: 'billingCycleFormattedValue' },
      { value: data?.endDate, labelId: 'endDateLabel', textId: 'endDateFormattedValue' },
    );
  });

  /**
   * The amounts appear in one of two forms. If the basic or the additional amount is shown, all of
   * them become rows: a basic $20 and a total of $30 give two rows and no separate total. If only
   * the total is shown, the rows are empty and the total stands alone.
   */
  protected readonly charges = computed(() => {
    const { basicMonthlyAmount: basic, additionalMonthlyAmount: additional, monthlyAmount: total } = this.data() ?? {};
    const hasParts = Boolean(basic?.show || additional?.show);
    return {
      title: screenText(this.config()?.titleAdditional, 'label'),
      rows: hasParts
        ? rowsOf(
            { value: basic, textId: 'internet' },
            { value: additional, textId: 'internet' },
            { value: total, labelId: 'monthlyAmountLabel', textId: 'monthlyAmountFormattedValue' },
          )
        : [],
      total: !hasParts && total?.show ? total : undefined,
      note: (hasParts ? basic : total?.show ? total : undefined)?.description,
    };
  });

  /**
   * An invoice amount takes precedence even if screenText finds nothing to show in it. The title
   * of the help link is used only if the answer has no invoice amount at all.
   */
  protected readonly invoice = computed(() => {
    const invoice = this.data()?.lastInvoiceAmount;
    const help = this.config()?.actions?.help;
    return invoice ? screenText(invoice, 'label', 'formattedValue') : (help?.show && help.title) || '';
  });

  protected readonly help = computed(() => {
    const help = this.config()?.actions?.help;
    return help?.show && help.url ? { label: help.label, address: help.url } : undefined;
  });

  /**
   * A button of type "link" uses externalUrl, and one of another type uses url. Without an address
   * under the matching field there is no button, even if the other field is filled.
   */
  protected readonly change = computed(() => {
    const button = this.config()?.actions?.updatePlanButton;
    const address = button?.type === 'link' ? button.externalUrl : button?.url;
    return button?.show && address ? { label: button.label ?? '', address } : undefined;
  });

  protected openHelp(address: string): void {
    void this.browser.openBrowser(address, 'Te invitamos a conocer tu factura móvil');
  }

  protected openChange({ label, address }: { label: string; address: string }): void {
    this.details.trackOpening('Mi plan CAMBIAR', address);
    void this.browser.openBrowser(address, label, undefined, true);
  }
}

/** Field of the plan, and the element ids of its label and text. */
interface PlanField {
  value: BackendValue | null | undefined;
  labelId?: string;
  textId: string;
}

/**
 * The back end's value is split off and replaced by its label and text. A row survives if either
 * of them is non-empty, so hidden or absent fields can be passed in without checking them first.
 */
function rowsOf(...fields: PlanField[]) {
  return fields
    .map(({ value, ...ids }) => ({
      ...ids,
      label: screenText(value, 'label'),
      text: screenText(value, 'formattedValue'),
    }))
    .filter(({ label, text }) => label || text);
}
