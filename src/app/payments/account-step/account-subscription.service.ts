import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { failureText } from '@core/api/failure-text';
import { hadNoEffect, requireNotRefused } from '@core/api/verdict';
import { DataEventsService } from '@core/events/data-events.service';
import { ComponentName } from '@core/names/components';
import { type AddingAccountStep, type SubscriptionConfirmation, progressHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import type { AsyncOrderAnswer, SubscriptionUpdate } from '@core/records/orders';
import type { SubscriptionAccount } from '@core/records/subscriptions';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { previousSubscriptionWompiAccounts } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { PageVisitService } from '@core/ui/page-visit.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { CodeQuestionService, sentCode } from '@shared/verify-code/code-question.service';
import { accountsOf, nameOf } from '../subscriptions/subscriptions';
import type { TypedAccount } from './account-form';
import { AccountStepReportsService } from './account-step-reports.service';

/**
 * Marker that the list of stored payment methods receives in place of a message to show. The list then loads again and
 * finds out by itself whether a paying account was added.
 */
const ONLY_THE_LIST = 'asyncWompi';

/**
 * Stores an account at a bank or wallet, which will pay later bills. The user confirms a Nequi account by a one-time
 * code and then in Nequi's app, and any other account on the page of the payment processor Wompi.
 */
@Injectable({ providedIn: 'root' })
export class AccountSubscriptionService {
  private readonly api = inject(AsyncOrdersApiService);
  private readonly cards = inject(CardsApiService);
  private readonly codes = inject(CodeQuestionService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly device = inject(DeviceIdentityService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly reports = inject(AccountStepReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);

  /**
   * Sends a new paying account to the back end and opens the page on which the user confirms it, unless they have gone
   * to another page meanwhile. Rejects if the back end refuses the account.
   */
  async add({ method, wompiSubscriptionCount }: AddingAccountStep, entered: TypedAccount): Promise<void> {
    const page = this.pageVisit.leaveSignal;
    const { numberSubscription, documentType, documentNumber, email } = entered;
    if (!factsOfMethod(method).confirmedHere) {
      previousSubscriptionWompiAccounts.set(String(wompiSubscriptionCount ?? 0));
      const account = { confirmSubscription: true, documentType, documentNumber, email };
      const answer = await this.send({ paymentMethod: method, ...account });
      const redirectUrl = answer?.data?.redirectUrl?.value ?? '';
      return this.openConfirmation(answer, { method, redirectUrl }, page);
    }
    const account = { paymentMethod: method, confirmSubscription: false, numberSubscription };
    const sent = await this.send(account);
    if (!sent || page.aborted) return;
    const typed = await this.codes.askText({ template: sentCode(sent.config) });
    if (page.aborted) return;
    if (!typed || !('text' in typed)) return this.page.navigateBack();
    const answer = await this.send({ ...account, verificationCode: typed.text });
    const tokenId = answer?.data?.tokenId?.value ?? undefined;
    return this.openConfirmation(answer, { method, numberSubscription, tokenId }, page);
  }

  /** Stores a Nequi account that will pay later bills, after the user has accepted this in Nequi's app. */
  async confirm({ method: paymentMethod, numberSubscription, tokenId }: SubscriptionConfirmation): Promise<void> {
    try {
      const answer = await this.send({ paymentMethod, confirmSubscription: true, numberSubscription, tokenId });
      if (!answer) return;
      this.reports.track('Payment Subscription Succeeded');
      void this.finish(answer.config?.message || undefined);
    } catch (failure) {
      this.reports.track('Payment Subscription Failed');
      // The account may have been added even if the back end's answer was lost, so look for it in the list of stored
      // payment methods.
      const isAdded = hadNoEffect(failure) ? false : await this.isListed(numberSubscription);
      void (isAdded === false ? this.fail(failure) : this.finish(isAdded && 'Tu cuenta ha sido agregada.'));
    }
  }

  /**
   * Tells whether the Nequi account with this phone number is stored to pay bills. Undefined if the list of stored
   * accounts can't be loaded.
   */
  private async isListed(number = ''): Promise<boolean | undefined> {
    const list = await this.cards.getSubscriptions().catch(() => undefined);
    const isSame = (account: SubscriptionAccount) =>
      !account.maskedCreditCardNumber && nameOf(account).endsWith(number.slice(-4));
    return list && accountsOf(list).some(isSame);
  }

  /**
   * Opens the list of stored payment methods after the user has been on the payment processor's page. The list compares
   * the number of paying accounts before and after, and tells the user whether one was added.
   */
  returnFromProcessor({ accountsBefore }: SubscriptionConfirmation): Promise<void> {
    if (accountsBefore !== undefined) previousSubscriptionWompiAccounts.set(accountsBefore);
    return this.finish();
  }

  /** Returns to the list of stored payment methods, which tells the user whether the paying account was added. */
  async finish(message = ONLY_THE_LIST, result: 'success' | 'error' = 'success'): Promise<void> {
    this.dataEvents.setDataEvent('add_payment_subscription_card', [message, result]);
    const list = this.tabs.getPathForComponentNamePage(ComponentName.ManageSubscriptionComp);
    await this.navigator.backTo(list || this.routes.getStartRoute());
  }

  fail(reason?: unknown): Promise<void> {
    return this.finish(this.translate.instant(failureText(reason)), 'error');
  }

  private async openConfirmation(
    answer: AsyncOrderAnswer | undefined,
    subscription: Omit<SubscriptionConfirmation, 'actions'>,
    page: AbortSignal,
  ): Promise<void> {
    if (!answer || page.aborted) return;
    const handOver = progressHandOver.of({ ...subscription, actions: answer.config?.pending?.actions ?? {} });
    await this.steps.open('factura', handOver);
  }

  private async send(body: Omit<SubscriptionUpdate, 'deviceId'>): Promise<AsyncOrderAnswer | undefined> {
    const request = { ...body, deviceId: this.device.getDeviceId() };
    return requireNotRefused(
      await this.loading.during('transction-progress-6', () => this.api.updateSubscription(request)),
    );
  }
}
