/*
 * Requests the plan of a home account and turns each product of the answer into a record for the
 * template: name, icon, facts and up to two buttons. The country from the settings decides whether
 * a product can be unfolded and which facts it lists. One signal remembers the unfolded product,
 * and clicks on the records change it. The buttons lead to an outside page, which is tracked
 * first, or to a web component.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { getFormattedValue, getLabel, listOf } from '@core/format/values';
import type { BackendAction } from '@core/records/backend';
import { SETTINGS } from '@core/settings';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DetailsService } from '../details.service';
import { noDataCard } from '@shared/error-card/no-data-card';
import { canOpen, hasOfferings, offeringGroups, productIcon } from './home-product';

const HOUSE = { src: 'assets/imgs/light-theme@2x.png', width: 30, height: 31 };

/**
 * The key is the kind that openWebview receives. It ties the name used for tracking to the title
 * of the page that opens.
 */
const outsidePages = {
  details: { flag: 'Productos contratados DETALLES', title: 'Detalle de Producto' },
  diagnostic: { flag: 'Productos contratados DIAGNOSTICAR FALLOS', title: 'Diagnosticar Fallos' },
} as const;

/** Lists the contracted products of a home account. At most one product is unfolded at a time. */
@Component({
  selector: 'kelda-my-plan-home',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './my-plan-home.component.html',
  styleUrl: './my-plan-home.component.scss',
})
export class MyPlanHomeComponent {
  private readonly api = inject(ConsumptionApiService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly details = inject(DetailsService);
  private readonly webComponents = inject(WebComponentDetailsService);

  protected readonly plan = widgetLoader({
    request: () => this.api.getMyPlanDataForUnara(),
    noData: (answer) => noDataCard(answer, { icon: HOUSE }),
    failureText: () => 'En este momento no podemos obtener información de tu plan. Inténtalo de nuevo más tarde',
  });

  protected readonly heading = computed(() => getLabel(this.plan.answer()?.config?.title, 'Productos contratados'));
  /**
   * Holds the index passed to onRecordClick, or undefined if all products are folded. A single
   * value instead of a flag for each product is what keeps two from being open at once.
   */
  protected readonly openProduct = signal<number | undefined>(undefined);
  protected readonly products = computed(() => {
    const { data, config } = this.plan.answer() ?? {};
    return listOf(data?.products).map((product) => {
      // The back end keys the buttons by product id, so the product with id 2 gets the entries
      // under "2" of the three action maps.
      const id = String(product.productId?.value);
      const webComponent = config?.actions?.detailButtonWebComponent?.[id];
      const details = config?.actions?.detailButton?.[id];
      const diagnostic = config?.actions?.diagnosticButton?.[id];
      // A web component that is shown suppresses the button for the outside page, so a product
      // never has two buttons for its details. The diagnostic button doesn't depend on either. The
      // groups of all offerings are joined into one list of facts.
      return {
        name: getFormattedValue(product, 'productName') || 'Producto',
        icon: productIcon(product),
        canOpen: canOpen(product, this.country),
        hasOfferings: hasOfferings(product),
        facts: listOf(product.offeringList).flatMap((offering) => offeringGroups(offering, this.country)),
        webComponent: webComponent?.show ? webComponent : undefined,
        details: details?.show && !webComponent?.show ? details : undefined,
        diagnostic: diagnostic?.show ? diagnostic : undefined,
      };
    });
  });

  /**
   * With product 0 open, a click on 1 switches to 1, and a second click on 1 folds it.
   */
  protected onRecordClick(index: number): void {
    this.openProduct.update((open) => (open === index ? undefined : index));
  }

  /**
   * An action without an address is tracked with an empty text, because trackOpening is called
   * before the browser and gets a string in each case.
   */
  protected openWebview({ externalUrl }: BackendAction, kind: keyof typeof outsidePages): void {
    const { flag, title } = outsidePages[kind];
    this.details.trackOpening(flag, externalUrl ?? '');
    void this.browser.openBrowser(externalUrl, title, undefined, true);
  }

  /**
   * The action's own params are passed on separately, or an empty object if it has none.
   */
  protected openDetailWebComponent(action: BackendAction & { params?: unknown }): void {
    void this.webComponents.showDetailWebComponentBtnClick(action, action.params ?? {});
  }
}
