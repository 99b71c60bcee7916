/*
 * Loads the line's balances and prepares the texts for the card. The computed signals all read one
 * filtered answer, so a failed load empties them together. The buttons for topping up and
 * transferring lead either to a page outside the app or to one of its own, depending on the
 * action's address or the country. The `refreshCard` input decides whether a load is reported as a
 * first load or as a refresh.
 */
import { Component, type OnInit, computed, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { moneyOf, sumIn } from '@core/format/money';
import { getLabel, isOffered, listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { BackendAction } from '@core/records/backend';
import type { CoreBalances } from '@core/records/consumption';
import { SETTINGS } from '@core/settings';
import { NavigatorService } from '@core/ui/navigator.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DetailsService } from '../details.service';
import { screenText } from '../field-texts';
import { outsideAddress } from '../usage-answer';

/** Shows the line's money balance, and its other balances in a list that unfolds. */
@Component({
  selector: 'kelda-hybrid-balance',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './hybrid-balance.component.html',
  styleUrl: './hybrid-balance.component.scss',
})
export class HybridBalanceComponent implements OnInit {
  private readonly api = inject(ConsumptionApiService);
  private readonly client = inject(KeldaApiService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly details = inject(DetailsService);
  private readonly money = moneyOf[this.country];
  private readonly navigator = inject(NavigatorService);
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);

  /** Time at which the user refreshed the balance, in milliseconds. Undefined on the first load. */
  readonly refreshCard = input<number>();

  protected readonly balance = widgetLoader({
    request: () => this.api.getCoreBlanceForUnaraCountry(),
    failureText: () => 'En este momento no podemos obtener tu saldo, intente de nuevo más tarde.',
    onAnswer: (answer) => this.trackBalance(answer),
    // Reports the failure only; the text for the user comes from `failureText`.
    onFailure: (failure) => this.trackFailure(failure),
  });
  protected readonly expandColumn = signal(false);

  /**
   * Hides the answer after a failure, so that no signal below can show an amount from an earlier
   * load beside the error.
   */
  private readonly answer = computed(() => (this.balance.hasFailed() ? undefined : this.balance.answer()));
  protected readonly heading = computed(() => getLabel(this.answer()?.config?.title, 'Saldo'));
  /**
   * Text about the time of the last update. If the back end sends a time alone, such as "10:30",
   * and the loader gives a former day, the day is put in front: "day, 10:30". A text that starts
   * with a date, such as "12/05 10:30", doesn't match the pattern and stays as it is.
   */
  protected readonly update = computed(() => {
    const update = this.answer()?.config?.update;
    const day = this.balance.formerDay();
    const time = /^\d{1,2}:\d/.test(update?.formattedValue ?? '') && day ? `${day}, ${update?.formattedValue}` : '';
    // If `time` is empty, spreading it adds nothing and the back end's text is kept. Without an
    // update `show` is missing, so the result is an empty text.
    return screenText({ ...update, ...(time && { formattedValue: time }) }, 'label', 'formattedValue');
  });
  protected readonly subtitle = computed(() => screenText(this.answer()?.config?.subtitle, 'label'));
  /**
   * Prefers the back end's text. If that is empty, the amount is formatted from the balance in the
   * country's money, but only if the balance may be shown: a hidden one must not reappear through
   * this fallback.
   */
  protected readonly amount = computed(() => {
    const balance = this.answer()?.data?.coreBalance;
    return screenText(balance, 'formattedValue') || (balance?.show ? sumIn(balance, this.money)?.text : undefined);
  });
  /**
   * A missing balance becomes NaN or 0, and neither counts as negative.
   */
  protected readonly isNegative = computed(() => Number(this.answer()?.data?.coreBalance?.value) < 0);
  protected readonly actions = computed(() => this.answer()?.config?.actions);

  /**
   * An empty `label` means that the list isn't offered. If it is offered without a label, the
   * default heading is used.
   */
  protected readonly others = computed(() => {
    const { data, config } = this.answer() ?? {};
    return {
      label: isOffered(config?.details) ? config?.details?.label || 'Otros saldos' : '',
      title: getLabel(config?.BucketsBalanceList?.title),
      balances: listOf(data?.BucketsBalanceList).map((bucket) => ({
        name: screenText(bucket.name, 'formattedValue'),
        amount: screenText(bucket.remainingAmount, 'formattedValue'),
        end: screenText(bucket.endDateTime, 'label', 'formattedValue'),
      })),
    };
  });

  ngOnInit(): void {
    // Inputs aren't set yet in the constructor, so the start of a refresh is reported here. Only a
    // value other than 0 counts as a refresh, here and in the reports of the outcome.
    if (this.refreshCard()) this.tracking.segmentTrack('Balance Refresh Started', { journey: 'balance' });
  }

  protected onRechagreButtonClick(): void {
    const action = this.actions()?.reload;
    // The address is checked before opening, because without one the user can still top up in the
    // app's purchase section of the country.
    if (outsideAddress(action)) this.openOutside(action, 'Saldo RECARGAR');
    else void this.paymentRoutes.navigateToComprar(countryRules[this.country].sections.topUps);
  }

  protected onTransferButtonClick(): void {
    // The country decides here, not the address: with the feature `balanceTransfers` the app's own
    // page opens even if the back end sends an address.
    if (!countryRules[this.country].features.includes('balanceTransfers')) {
      this.openOutside(this.actions()?.transfer, 'Saldo TRANSFERIR');
      return;
    }
    this.tracking.segmentTrack('Transfer Balance Clicked', { journey: 'balance transfer' });
    void this.navigator.forward(this.paymentRoutes.getPaymentRoute('saldoTransfer', 'choice'));
  }

  /**
   * A missing address is reported as an empty path but still handed to `openBrowser`, which tells
   * the user about it. Doesn't wait for the user's return, so the balance isn't loaded again
   * afterwards.
   */
  private openOutside(action: BackendAction | null | undefined, flag: string): void {
    const address = outsideAddress(action);
    this.details.trackOpening(flag, address ?? '');
    void this.browser.openBrowser(address, action?.label ?? '', undefined, true);
  }

  private trackBalance({ data }: CoreBalances): void {
    const event = this.refreshCard() ? 'Balance Refresh Completed' : 'Balance Loaded';
    const fields = { core_balance: data?.coreBalance?.value, norvo_money_balance: '', journey: 'balance' };
    this.tracking.segmentTrack(event, fields);
  }

  private trackFailure(failure: unknown): void {
    // The braces are plain text, not a template, so the report names the endpoint without the
    // line's number.
    const endpoint = '/api/v2.0/mobile/upselling/subscribers/{accountNumber}/balances';
    // Has to run before the widget's own event: the general report about the server's response
    // comes first, as the tests expect.
    this.client.getSegmentObject(failure, 'balance_failed', this.client.appServer + endpoint);
    const event = this.refreshCard() ? 'Balance Refresh Failed' : 'Balance Failed';
    this.tracking.segmentTrack(event, getErrorSegmentObject(failure));
  }
}
