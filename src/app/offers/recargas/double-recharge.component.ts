import { Component, computed, effect, inject, input, linkedSignal, untracked } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { address, withQuery } from '@core/api/address';
import { failureText } from '@core/api/failure-text';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { isDone, hadNoEffect } from '@core/api/verdict';
import { EventsService } from '@core/events/events.service';
import type { BackendValue } from '@core/records/backend';
import type { DoubleRecharge, DoubleRechargeActivation } from '@core/records/offers';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { ReceivingLine } from './receiving-line';

const endpointLabel =
  '{serverURL}/api/v2.0/mobile/upselling/subscribers/{slelectedAccountNumber}/recharge/double' +
  '?targetMsisdn={targetMsisdn}&_format=json';

const ACTIVE = 'Tu recarga doble está activa.';
const UNKNOWN = 'No recibimos respuesta. Es posible que tu recarga doble ya esté activa.';

/**
 * Offers a double top-up to lines that can have one. The customer chooses neither amount nor payment method, but only
 * confirms.
 */
@Component({
  selector: 'kelda-double-recharge',
  template: `
    @if (button(); as label) {
      <button type="button" id="doubleRecharge" class="link-button" (click)="showDoubleRechargePopUp()">
        <img src="assets/imgs/double-recharge.png" alt="" />
        {{ label }}
      </button>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    // Move the button closer to the line's number above it than to the amounts below, because it belongs to the
    // number.
    button {
      margin-block: calc(-1 * var(--space-3)) var(--space-3);
    }
  `,
})
export class DoubleRechargeComponent {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly events = inject(EventsService);
  private readonly line = inject(ReceivingLine);
  private readonly loading = inject(LoadingService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /**
   * Line for which the top-up widget has requested the possible amounts. Whenever it does so, this component requests
   * the offer of a double top-up for the same line.
   */
  readonly requestedLine = input<{ readonly number: string }>();

  /** Offer of a double top-up for the current line. It is cleared when another line is chosen. */
  private readonly offer = linkedSignal<string, DoubleRecharge | undefined>({
    source: this.line.number,
    computation: () => undefined,
  });
  protected readonly button = computed(() => buttonOf(this.offer()));
  private latest = 0;

  constructor() {
    effect(() => {
      const asked = this.requestedLine();
      if (asked) untracked(() => void this.load(asked.number));
    });
  }

  protected async showDoubleRechargePopUp(): Promise<void> {
    const offer = this.offer();
    const number = this.line.number();
    if (!offer) return;
    this.report('Clicked');
    this.events.publish('hide_alert_component');
    const { form, actions } = offer.config ?? {};
    const isSure = await this.alerts.confirms({
      header: labelOf(form?.doubleRecharge?.title),
      message: labelOf(form?.doubleRecharge?.description),
      no: actions?.cancel?.label || 'CANCELAR',
      yes: actions?.submit?.label || 'ACTIVAR',
    });
    if (!isSure) return;
    const outcome = await this.loading.during('double-recharge-1', () => this.activate(number, offer));
    if (!outcome) return;
    const { type, text } = outcome;
    this.report(type === 'success' ? 'Succeeded' : 'Failed');
    this.events.publish('show_alert_component', { type, message: this.translate.instant(text) });
  }

  /** Activates the double top-up. Returns undefined if the session has ended meanwhile. */
  private async activate(number: string, { data }: DoubleRecharge): Promise<Outcome | undefined> {
    try {
      const answer = await this.postDoubleRechargeDataApi(number, data?.productId?.formattedValue);
      if (!answer) return undefined;
      this.forget();
      const text = answer.data?.result?.formattedValue;
      const isActive = isDone(answer);
      if (isActive) return { type: 'success', text: text || ACTIVE };
      if (isActive === undefined) throw new Error('The answer does not tell its end');
      void this.load(number);
      return { type: 'error', text: text || failureText(undefined) };
    } catch (failure) {
      this.forget();
      const left = await this.load(number);
      if (hadNoEffect(failure) || buttonOf(left)) return { type: 'error', text: failureText(failure) };
      // If the back end has stopped offering the double top-up, it was activated although the request failed.
      return left ? { type: 'success', text: ACTIVE } : { type: 'warning', text: UNKNOWN };
    }
  }

  private async load(number: string): Promise<DoubleRecharge | undefined> {
    const turn = ++this.latest;
    const offer = await this.getDoubleRechargeDataFromApi(number).catch(() => undefined);
    if (turn !== this.latest || number !== this.line.number()) return undefined;
    if (offer) this.offer.set(offer);
    return offer;
  }

  /**
   * Removes the offer after an attempt to activate it. Answers to earlier requests are ignored, because they may still
   * contain the offer.
   */
  private forget(): void {
    this.latest++;
    this.offer.set(undefined);
  }

  private getDoubleRechargeDataFromApi(number: string): Promise<DoubleRecharge | undefined> {
    return this.api.getData(this.urlFor(number), { errorEvent: 'recarga', endpointLabel });
  }

  private postDoubleRechargeDataApi(
    number: string,
    packageId: string | null | undefined,
  ): Promise<DoubleRechargeActivation | undefined> {
    const options = { errorEvent: 'post_double_recharge', endpointLabel };
    const url = this.urlFor(this.country.getDestinationAccountNumber(number));
    return this.api.postData(url, { packageId }, options);
  }

  private urlFor(targetMsisdn: string): string {
    const path = address`/api/v2.0/mobile/upselling/subscribers/${this.line.payer}/recharge/double`;
    return this.api.appServer + withQuery(path, { targetMsisdn, _format: 'json' });
  }

  private report(what: 'Clicked' | 'Succeeded' | 'Failed'): void {
    this.tracking.segmentTrack(`Double Recharge Activation ${what}`, { journey: 'double recharge' });
  }
}

interface Outcome {
  type: 'success' | 'warning' | 'error';
  /** Message that says whether the double top-up was activated, as a text or a translation key. */
  text: string;
}

const labelOf = (text: BackendValue | null | undefined): string => (text?.show && text.label) || '';

/** Returns the label of the button that activates a double top-up. Empty if the back end doesn't offer the button. */
function buttonOf({ data, config }: DoubleRecharge = {}): string {
  const activate = config?.actions?.activate;
  return data && config?.form?.doubleRecharge?.showForm && activate?.show ? activate.label || 'Recarga doble' : '';
}
