import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import type { Properties } from '@core/analytics/track-records';
import { failureText } from '@core/api/failure-text';
import { OffersApiService } from '@core/api/offers-api.service';
import { Unpaid } from '@core/api/paying-request';
import { type Outcome, paymentFlows } from '@core/payment/payment-facts';
import type { InternetPackage } from '@core/records/offers';
import { DataService } from '@core/state/data.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { purchaseOutcomeOf } from './additional-packages';

export const NO_OFFERS = 'En este momento no podemos obtener tus ofertas, intenta de nuevo más tarde.';
const BOUGHT = 'Compra realizada con éxito.';
const REFUSED = 'En este momento no podemos procesar tu solicitud,<br>por favor asegúrate de tener saldo suficiente.';

/** Fields that may say why a purchase failed or was refused. */
interface Problem {
  status?: number | string | null;
  statusCode?: number;
  statusText?: string;
  message?: string;
  error?: { message?: string } | null;
}

export interface PurchaseEnd {
  outcome: Outcome;
  /** Message that tells the customer the outcome of the purchase. */
  message: string;
}

/**
 * Buys additional packages. The back end charges them to the line at once, so a request sent twice buys the package
 * twice.
 */
@Injectable({ providedIn: 'root' })
export class InternetPackagePurchaseService {
  private readonly api = inject(OffersApiService);
  private readonly country = inject(CountryService);
  private readonly data = inject(DataService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /** Buys a package. Returns undefined if the request was never sent because the session had ended. */
  async buy(item: InternetPackage): Promise<PurchaseEnd | undefined> {
    this.report('Checkout Started', item);
    try {
      const answer = (await this.api.buyInternetPackages(item)) ?? {};
      const { outcome, words } = purchaseOutcomeOf(answer);
      if (outcome === 'failed') return this.failed(item, answer, REFUSED);
      this.purchase.markPaid();
      if (outcome === 'warning') return this.underWay();
      this.report('Order Completed', item);
      return { outcome, message: words ?? BOUGHT };
    } catch (failure) {
      if (failure instanceof Unpaid) {
        return failure.reason ? this.failed(item, failure.reason, failureText(failure.reason, NO_OFFERS)) : undefined;
      }
      this.purchase.markPaid();
      return this.underWay();
    }
  }

  /** Sends an analytics event with the details of the line and, with `item`, of the package. */
  report(event: string, item?: InternetPackage, more: Properties = {}): void {
    const account = this.data.selectedAccount();
    const line = { plan_type: account?.planType, plan_id: this.country.planIdOf(account), plan_name: account?.name };
    const product = item && {
      product_id: item.packageId,
      product_name: item.name,
      product_price: `${item.currency ?? ''}${item.cost ?? ''}`,
    };
    this.tracking.segmentTrack(event, { ...line, ...product, ...more });
  }

  private failed(item: InternetPackage, problem: Problem, message: string): PurchaseEnd {
    this.report('Order Failed', item, errorFieldsOf(problem));
    return { outcome: 'failed', message };
  }

  private underWay(): PurchaseEnd {
    const message = paymentFlows.compras.texts.warning.map((key) => this.translate.instant(key)).join('<br>');
    return { outcome: 'warning', message };
  }
}

function errorFieldsOf(problem: Problem): Properties {
  const { status, statusCode, statusText, error, message } = problem;
  return {
    error_id: status ?? statusCode ?? '',
    error_type: statusText || '',
    error_message: error?.message || message || '',
  };
}
