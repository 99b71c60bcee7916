/*
 * Turns the back end's description of a missing-data card into what the template shows, and sends
 * each press to the place that handles it. The computed signals and the handlers read the same
 * input, `isError`, so a new card changes both the view and what a press does. Buying leads to the
 * linked home account, to the surrounding widget or to the purchases page, while details open in
 * the browser or through the router.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { isHomeAccountCheck } from '@core/accounts/account-rules';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { type ApiErrorCardData, type DetailsTarget, NO_INFORMATION } from './api-error-card-data';

const DEFAULT_ICON_SIZE = 32;

/** Content that a widget or detail page shows when it has no data. The widget or page provides the card around it. */
@Component({
  selector: 'kelda-api-error-card',
  imports: [IonButton],
  templateUrl: './api-error-card.component.html',
  styleUrl: './api-error-card.component.scss',
})
export class ApiErrorCardComponent {
  private readonly browser = inject(BrowserService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly dataService = inject(DataService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly router = inject(Router);
  private readonly tracking = inject(TrackingService);
  private readonly webComponents = inject(WebComponentDetailsService);

  readonly isError = input.required<ApiErrorCardData>();

  readonly btnClick = output<void>();
  readonly ingresarBtnClick = output<void>();

  /**
   * `||` makes an empty message fall back to the default text too, not just null or undefined.
   */
  protected readonly message = computed(() => this.isError().message || 'Por ahora no hay información para mostrar.');
  protected readonly hasMessageBox = computed(() => ['empty', 'is_convergent'].includes(this.isError().type));
  protected readonly icon = computed(() => {
    const { icon } = this.isError();
    // Each side gets its default separately: a width of 48 without a height gives 48 by 32. A size
    // of 0 also counts as missing.
    return icon && { src: icon.src, width: icon.width || DEFAULT_ICON_SIZE, height: icon.height || DEFAULT_ICON_SIZE };
  });
  /**
   * A details button of the web component takes precedence, so that the card doesn't offer two
   * ways to the details.
   */
  protected readonly hasDetailsLink = computed(() => {
    const { type, verDetallesBtn, webComponentBtn } = this.isError();
    return type === 'empty' && verDetallesBtn?.show === true && !webComponentBtn?.show;
  });

  /**
   * The type is checked first, so for "is_convergent" the button's `value` has no effect, not even
   * "autopayment".
   */
  protected comprarBtnClick(): void {
    const { type, comprarBtn } = this.isError();
    if (type === 'is_convergent') this.openHomeAccount();
    else if (comprarBtn?.value === 'autopayment') this.btnClick.emit();
    else void this.paymentRoutes.navigateToComprar(comprarBtn?.value ?? undefined);
  }

  /**
   * An external address wins if both are given, and with neither the press does nothing.
   */
  protected verDetallesBtnClick(target: DetailsTarget = {}): void {
    const { url, queryParam, externalUrl, webViewTitle = '' } = target;
    if (externalUrl) {
      this.tracking.segmentTrack('Webview Clicked', {
        flag: `${webViewTitle} VER DETALLES`,
        webview_path: externalUrl,
        journey: 'webview',
      });
      void this.browser.openBrowser(externalUrl, webViewTitle, undefined, true);
    } else if (url) {
      // The address of the page with usage details is already encoded. Parse it, because `router.navigate` would encode
      // its accents again.
      const page = this.router.parseUrl(url);
      // Replaces the parameters that the address already had: `/datos?a=1` with `{ b: 2 }` becomes
      // `/datos?b=2`, and without `queryParam` it becomes `/datos`.
      page.queryParams = queryParam ?? {};
      void this.router.navigateByUrl(page);
    }
  }

  protected showDetailWebComponentBtnClick(): void {
    void this.webComponents.showDetailWebComponentBtnClick(this.isError().webComponentBtn?.value ?? {});
  }

  private openHomeAccount(): void {
    const account = this.getHomeAccount();
    if (account) this.dataEvents.setDataEvent('changes_account_based_on_data', [account, false]);
    else this.eventEmit.showAlert(NO_INFORMATION, 'error');
  }

  /**
   * Finds the first home account whose billing id is the one that the selected account links to.
   * The id alone isn't enough, because a line can have the same billing id as the home account.
   */
  private getHomeAccount(): UserAccount | undefined {
    const linked = this.dataService.selectedAccount()?.linkedAccountId;
    // Without this exit, an account that has no billing id would match a missing link, as both are
    // undefined.
    if (!linked) return undefined;
    const accounts = this.dataService.accountList() ?? [];
    return accounts.find((account) => account.billingAccountId === linked && isHomeAccountCheck(account));
  }
}
