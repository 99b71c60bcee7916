import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { RecurringPaymentsApiService } from '@core/api/recurring-payments-api.service';
import { isEnrolled } from '@core/payment/auto-payment';
import { renewsItself } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import { SurveyService } from '@core/analytics/survey.service';
import { BrowserService } from '@core/browser/browser.service';
import { CARD_ADDED, CardProcessorService } from '@core/browser/card-processor.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { ComponentName } from '@core/names/components';
import { RouteNames } from '@core/names/routes';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { TokensService } from '@core/session/tokens.service';
import { TabsService } from '@core/tabs/tabs.service';
import { tabHandOver } from '@core/ui/hand-overs';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import type { PaymentSummary } from '../order/summary.service';
import { actionsOf, mayBePaid } from './summary-facts';

const NOT_ENROLLED =
  'Pagaste tu factura, pero tu afiliación para las próximas todavía no está activa. Revísala más tarde.';
const OTHER_CARD = 'Pagaste tu factura, pero las próximas todavía se cobran a otra tarjeta. Revísala más tarde.';

/** Leads from the summary back to the account's tabs. Their widgets reload by themselves after a payment. */
@Injectable({ providedIn: 'root' })
export class ReturnToTabsService {
  private readonly browser = inject(BrowserService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly events = inject(EventsService);
  private readonly reading = inject(ReadingService);
  private readonly recurring = inject(RecurringPaymentsApiService);
  private readonly navigator = inject(NavigatorService);
  private readonly offers = inject(AccountOffersService);
  private readonly processor = inject(CardProcessorService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly survey = inject(SurveyService);
  private readonly tabs = inject(TabsService);
  private readonly tokens = inject(TokensService);
  private readonly translate = inject(TranslateService);

  async redirectToFactura(summary: PaymentSummary): Promise<void> {
    this.events.publish('hide_alert_component');
    if (this.hasNewCard(summary)) this.dataEvents.setDataEvent('add_card', 'add_card');

    const keptCard = this.purchase.consumePasswordEntered() && summary.selectedCard?.createPaymentToken === true;
    const isPackage = summary.payment.paymentFlowName === 'compras';
    const index = isPackage ? this.tabAfterPackage(summary) : this.tabAfterPayment(summary);
    // Open the tab at its top, where the customer sees the new balance.
    const atTop = tabHandOver.of({ opensAtTop: true });
    await this.reading.during(() => this.navigator.backTo(`/${this.tabs.getTabRoute(index)}`, atTop));
    this.offers.returnToOwnLine();
    if (isSettled(summary)) this.tellOfChanges(summary, keptCard);
    this.survey.setMedaliaFormData();
  }

  /**
   * Returns the index of the tab to open after the purchase of a package. The back end may choose the tab, or a page
   * outside the app, which this method opens.
   */
  private tabAfterPackage(summary: PaymentSummary): number {
    const { type, externalUrl, setupFavorite, tabClass } = actionsOf(summary).home ?? {};
    if (type === 'link' && externalUrl) void this.browser.openBrowser(externalUrl, '', '_system');
    if (type !== 'button') return 0;
    return Math.max(0, this.tabs.getTabIndex(setupFavorite ? RouteNames.mobileTab3 : (tabClass ?? '')));
  }

  private tabAfterPayment(summary: PaymentSummary): number {
    const { label, setupFavorite } = actionsOf(summary).home ?? {};
    const component = renewsItself(summary.payment)
      ? ComponentName.AutopacksComp
      : label && setupFavorite
        ? ComponentName.FavNumberComp
        : '';
    return Math.max(0, this.tabs.getTabIndexBasedOnComponentName(component));
  }

  private tellOfChanges(summary: PaymentSummary, keptCard: boolean): void {
    const { payment, orderStatus, facturaEnableEnrollment, response } = summary;
    if (!mayBePaid(summary)) return;
    const flow = payment.paymentFlowName;
    if (orderStatus === 'success' && flow === 'autopayment') {
      const text = response?.config?.message ?? response?.config?.description;
      const message = text?.title ?? '';
      this.dataEvents.setDataEvent('add_card_for_auto_payment', { type: 'add_card_for_auto_payment', message });
    } else if (orderStatus === 'success' && facturaEnableEnrollment) {
      void this.tellOfEnrolment(summary.selectedCard?.lastDigits);
    } else if (keptCard) {
      // Show that the card was added if the customer has given a password during the payment to store it.
      this.eventEmit.showAlert(CARD_ADDED, 'success');
    }
    this.offers.refresh();
  }

  /**
   * Tells the customer whether later bills will be paid automatically. Warns if the enrolment in automatic payment has
   * failed, or if another card than the chosen one is enrolled.
   */
  private async tellOfEnrolment(lastDigits = ''): Promise<void> {
    const now = await this.recurring.getLastEnrollments().catch(() => undefined);
    if (!now) return;
    const card = now.data?.maskedCreditCardNumber;
    const enrolled = card?.value || card?.formattedValue;
    if (!isEnrolled(now)) this.eventEmit.showAlert(NOT_ENROLLED, 'warning');
    else if (enrolled && !enrolled.endsWith(lastDigits)) this.eventEmit.showAlert(OTHER_CARD, 'warning');
    else this.eventEmit.showAlert(this.translate.instant('AUTOPAY.SUCCESS_ENROLLMENT_MESSAGE'), 'success');
  }

  private hasNewCard(summary: PaymentSummary): boolean {
    const { method, payment, selectedCard } = summary;
    const isRegistered = this.processor.banCardPayWithNewCardSuccessMsg();
    this.processor.banCardPayWithNewCardSuccessMsg.set(false);
    if (isRegistered && method === 'bancard' && payment.paymentFlowName !== 'autopayment') return true;
    return Boolean(selectedCard?.createPaymentToken) && !this.tokens.isHEOTPUserLoggedIn() && mayBePaid(summary);
  }
}

/**
 * True if the payment was made or confirmed within the app. Only then does the customer see messages about its effects,
 * such as a newly stored card.
 */
function isSettled({ method, isAsyncNequiNative }: PaymentSummary): boolean {
  const { place = 'here' } = factsOfMethod(method);
  return place === 'here' || place === 'code' || isAsyncNequiNative === true;
}
