import { Injectable, inject } from '@angular/core';
import { CardsApiService } from '@core/api/cards-api.service';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { cardStepHandOver, verificationHandOver } from '@core/purchases/hand-overs';
import { type OpenOrder, openOrderOf } from '@core/purchases/open-order';
import { type OfferedMethod, type PaymentOf, isPurchase } from '@core/purchases/payment';
import { factsOfMethod } from '@core/purchases/payment-facts';
import type { ChoiceFlow } from '@core/purchases/payment-start.service';
import { PurchaseOrdersService } from '@core/purchases/purchase-orders.service';
import type { OrderDetails } from '@core/records/orders';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { ChoiceReportsService } from './choice-reports.service';

export interface MethodChoice {
  payment: PaymentOf<ChoiceFlow>;
  option: OfferedMethod;
  /** Of a package or top-up. */
  details?: OrderDetails;
}

/** The page that a method leads to, with what it takes along; or what has to be done first. */
export type NextStep =
  | { step: 'billPay'; handOver: ReturnType<typeof cardStepHandOver.of>; fingerprint?: string }
  | { step: 'verifyDetail'; handOver: ReturnType<typeof verificationHandOver.of> }
  | { first: 'topUp' | 'signIn'; text: string };

/** What a chosen payment method leads to. Nothing is paid here. */
@Injectable({ providedIn: 'root' })
export class MethodStepsService {
  private readonly api = inject(PaymentsApiService);
  private readonly cards = inject(CardsApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly loading = inject(LoadingService);
  private readonly orders = inject(PurchaseOrdersService);
  private readonly reports = inject(ChoiceReportsService);
  private readonly tokens = inject(TokensService);

  /** Nothing for a method that has no screens yet, and when the session ended. */
  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    // Back ends may list methods that this version doesn't know.
    const facts: Partial<ReturnType<typeof factsOfMethod>> = { ...factsOfMethod(choice.option.paymentMethodName) };
    if (facts.next === 'billPay') {
      return this.loading.during('choose-payment-1', () => this.cardStep(choice, facts.usesProcessor));
    }
    return facts.next === 'verifyDetail' ? this.directStep(choice) : undefined;
  }

  private async cardStep(choice: MethodChoice, usesProcessor = false): Promise<NextStep | undefined> {
    const { payment, option } = choice;
    const { paymentMethodName: method, label } = option;
    paymentTypeForDeeplink.set(method);
    // The check of the data needs it. Whoever can't get it now asks again there.
    this.cards.getPublicKey(2).catch(() => undefined);
    const order = await this.openOrder(choice);
    if (!order) return undefined;
    this.reports.orderedSelected(choice);

    const { message, params } = order.config;
    const needsSignIn = usesProcessor && message;
    if (needsSignIn && this.tokens.isHEOTPUserLoggedIn()) return { first: 'signIn', text: message };
    return {
      step: 'billPay',
      handOver: cardStepHandOver.of({
        payment,
        method,
        methodLabel: label ?? '',
        // The processor takes nobody before that sign-in.
        order: needsSignIn ? { ...order, cards: [], newBancardForm: undefined } : order,
      }),
      fingerprint: (!usesProcessor && params?.fingerPrint?.link) || undefined,
    };
  }

  private async openOrder({ payment, option, details }: MethodChoice): Promise<OpenOrder | undefined> {
    if (payment.paymentFlowName !== 'autopayment') {
      return this.orders.handlePurchaseOrder(payment, option.paymentMethodName, details);
    }
    const form = await this.api.getEnrollmentForm(payment);
    return form && openOrderOf(form, this.country);
  }

  /** From the balance or with the bill: there is no order to make. */
  private directStep(choice: MethodChoice): NextStep | undefined {
    const { payment, option, details } = choice;
    if (!isPurchase(payment) || !details) return undefined;
    this.reports.directSelected(choice);
    const { paymentMethodName: method, description, confirmation } = option;
    if (method === 'coreBalance' && !description?.validForPurchase) {
      this.reports.lowBalance(choice);
      return { first: 'topUp', text: confirmation?.message?.label ?? '' };
    }
    return {
      step: 'verifyDetail',
      handOver: verificationHandOver.of({ by: 'line', payment, method, details, option }),
    };
  }
}
