/*
 * Shows a card with a button that fetches the open bills of several accounts and hands them to the
 * details page. The card's texts and the button's visibility come from the answer that `loader`
 * keeps, and `config` and `title` are derived from it. A press makes a second request through the
 * same `ask` method, then navigates with the bills as hand-over data. `isOpening` spans that whole
 * process and blocks further presses until it ends.
 */
import { Component, DestroyRef, computed, inject, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { SEVERAL_BILLS_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { address } from '@core/api/address';
import { failureText } from '@core/api/failure-text';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { RouteNames } from '@core/names/routes';
import { openBillsHandOver } from '@core/payment-flow/hand-overs';
import type { OpenBills, SeveralBillsCard } from '@core/records/billing';
import { userUUID } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';

/** Invites the customer to pay the bills of several accounts at once. The texts come from the back end. */
@Component({
  selector: 'kelda-multiple-account-payment',
  imports: [IonButton, WidgetCardComponent],
  template: `
    <kelda-widget-card [loader]="loader" [heading]="title()">
      @if (config()?.bannerTitle?.show) {
        <span cardAside class="badge">{{ config()?.bannerTitle?.label }}</span>
      }
      @if (config()?.description?.show) {
        <p>{{ config()?.description?.formattedValue }}</p>
      }
      <div class="card-actions">
        <ion-button
          id="openMultiplePayment"
          class="tonal"
          [disabled]="isOpening()"
          (click)="openMultipleAccountPaymentDetails()"
        >
          {{ config()?.action?.formattedValue || 'PAGAR FACTURAS' }}
        </ion-button>
      </div>
    </kelda-widget-card>
  `,
  styles: `
    p {
      margin: 0;
    }

    .badge {
      flex: none;
      padding: var(--space-1) var(--space-2);
      border-radius: var(--radius-pill);
      background: var(--color-info-tint);
      color: var(--color-info);
      font-size: var(--text-small);
      font-weight: 600;
    }
  `,
})
export class MultipleAccountPaymentComponent {
  private readonly api = inject(KeldaApiService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  /**
   * Kept so that code running after an `await` can tell whether this component has been destroyed
   * in the meantime.
   */
  private readonly widget = inject(DestroyRef);

  /**
   * The value "hide" removes the widget even if the action is shown. With another value, or none,
   * `action.show` decides alone.
   */
  protected readonly loader = widgetLoader({
    request: () => this.ask<SeveralBillsCard>('balances', 'muliple'),
    // Without a button the widget has no use, so it is hidden.
    noData: ({ data, config }) => (data?.noData?.value === 'hide' || !config?.action?.show ? 'hide' : undefined),
    failureText: () => 'En este momento no puedes pagar varias facturas a la vez. Inténtalo de nuevo más tarde.',
    hidesOnFailure: true,
  });
  protected readonly config = computed(() => this.loader.answer()?.config);
  /**
   * A title that is hidden, missing or not loaded yet becomes an empty string, so the heading is
   * always a string.
   */
  protected readonly title = computed(() => {
    const title = this.config()?.title;
    return (title?.show && title.formattedValue) || '';
  });
  protected readonly isOpening = signal(false);

  constructor() {
    // Sent once for each instance on creation, so it doesn't depend on what the back end answers.
    this.tracking.segmentTrack('Multiple Payments Loaded', SEVERAL_BILLS_JOURNEY);
  }

  protected async openMultipleAccountPaymentDetails(): Promise<void> {
    // The template disables the button only when it is next rendered, so this check also stops a
    // second press that comes before that.
    if (this.isOpening()) return;
    // Remembered before the request, because the comparison after it needs the address at the time
    // of the press.
    const page = this.router.url;
    this.isOpening.set(true);
    this.eventEmit.hideAlert();
    this.tracking.segmentTrack('Multiple Payments Started', SEVERAL_BILLS_JOURNEY);
    try {
      const bills = await this.reading.during(() => this.ask<OpenBills>('details', 'muliplee'));
      // Don't open the next page if the user has left this one in the meantime.
      if (!bills || this.widget.destroyed || this.router.url !== page) return;
      // Thrown inside the `try`, so the user gets an error alert instead of a details page without
      // bills. A missing answer, by contrast, has already ended the method without a message.
      if (!bills.data) throw new Error('The answer lists no bills');
      const path = this.tabs.pathUnderTab(RouteNames.multiple_account_payment_details);
      await this.navigator.forward(path, openBillsHandOver.of(bills));
    } catch (failure) {
      // Failures of the request, the check above and the navigation all end up here.
      this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
    } finally {
      // Also runs after the early returns inside the `try`. Without it, the button would stay
      // disabled.
      this.isOpening.set(false);
    }
  }

  /**
   * Loads data about the bills of several accounts. `what` is the last part of the address. The part before it is
   * "muliple", a misspelling by the back end. Failure reports contain `reported` instead of "muliple".
   */
  private ask<Answer extends object>(what: string, reported: string): Promise<Answer | undefined> {
    // For `what` = "details" the path ends in "/muliple/details?_format=json". The spelling must
    // stay as it is, because the request depends on it.
    const path = address`/api/v2.0/mobile/billing/uuid/${userUUID.get() ?? ''}/muliple/` + `${what}?_format=json`;
    // The label has placeholders for the server and the user's ID, so neither gets into the
    // failure reports through it. For the details it contains "/muliplee/details", which affects
    // only the label and not the address that is called.
    return this.api.getData<Answer>(this.api.appServer + path, {
      errorEvent: 'network_measurement',
      endpointLabel: `{serverURL}/api/v2.0/mobile/billing/uuid/{{uuid}}/${reported}/${what}?_format=json`,
    });
  }
}
