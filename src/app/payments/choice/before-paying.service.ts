import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { BrowserService } from '@core/browser/browser.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { BackendAction } from '@core/records/backend';
import { SetPasswordService } from '@core/session/set-password.service';
import { AlertsService } from '@core/ui/alerts.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ChoiceReportsService } from './choice-reports.service';

/** Opens the step that some payment methods require first: a top-up, or a sign-in with a password. */
@Injectable({ providedIn: 'root' })
export class BeforePayingService {
  private readonly alerts = inject(AlertsService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(CountryService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly offers = inject(AccountOffersService);
  private readonly reports = inject(ChoiceReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly setPassword = inject(SetPasswordService);

  /**
   * Opens the page that sells top-ups. Some countries sell them outside the app: `outside` then contains the address.
   */
  async topUp(outside: BackendAction | null | undefined): Promise<void> {
    if (outside?.type === 'link' && outside.externalUrl) {
      this.reports.topUpLinkOpened(outside.externalUrl);
      await this.browser.openBrowser(outside.externalUrl, outside.label ?? '', undefined, true);
      return;
    }
    // Select the customer's own line, even if they were buying for another one: they have to top up their own balance,
    // and the offers for the other line contain no top-ups.
    this.offers.returnToOwnLine();
    // On phones, the page that sells packages and top-ups may already be open beneath the payment: go back to it in
    // that case.
    const isBeneath = this.routes.isOverTabs();
    await this.routes.navigateToComprar(this.country.rules.sections.topUps, isBeneath);
    if (isBeneath) await this.navigator.backTo(this.routes.getStartRoute());
  }

  /** Signs in with a password, after the user has agreed that the session without one ends. */
  async signIn(): Promise<void> {
    const question = { header: 'LOGOUT.TITLE', message: 'LOGOUT.MESSAGE', no: 'LOGOUT.CANCEL', yes: 'LOGOUT.OK' };
    if (!(await this.alerts.confirms(question))) return;
    await this.reading.during(() => this.setPassword.navigateToSignUpForSetPassword());
  }
}
