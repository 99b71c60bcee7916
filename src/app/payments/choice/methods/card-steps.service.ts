import { Injectable, inject } from '@angular/core';
import { CardsApiService } from '@core/api/cards-api.service';
import { Unpaid } from '@core/api/paying-request';
import { CardProcessorService } from '@core/browser/card-processor.service';
import type { OrderedPayment } from '@core/payment/payment';
import { type TransactionProgress, cardStepHandOver, progressHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import { watchPayment } from '@core/payment/pending/pending-payments';
import type { ProcessorCardForm } from '@core/records/cards';
import { TokensService } from '@core/session/tokens.service';
import type { FollowingPage } from '../../order/summary.service';
import { ChoiceReportsService } from '../choice-reports.service';
import { type MethodChoice, type MethodSteps, NeedsTap, type NextStep } from './method-steps';

/**
 * Finds the next step after the customer has chosen to pay by card. It creates the order first, because the back end
 * sends the stored cards, and the form for a new card, together with the order.
 */
@Injectable({ providedIn: 'root' })
export class CardSteps implements MethodSteps {
  private readonly cards = inject(CardsApiService);
  private readonly orders = inject(PurchaseOrdersService);
  private readonly processor = inject(CardProcessorService);
  private readonly reports = inject(ChoiceReportsService);
  private readonly subjects = inject(PaidSubjectService);
  private readonly tokens = inject(TokensService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details } = choice;
    const { paymentMethodName: method, label } = option;
    // Load the key that encrypts card data early, because the check needs it. If this fails, the check tries again.
    this.cards.getPublicKey(2).catch(() => undefined);
    const ordered = await this.orders.createCardOrder(payment, method, details);
    if (!ordered) return undefined;
    const { order } = ordered;
    this.reports.orderedSelected(choice);

    const { message, params } = order.config;
    const { usesProcessor, place, fingerprint } = factsOfMethod(method);
    const isProcessorBlocked = usesProcessor && message;
    if (isProcessorBlocked && this.tokens.isHEOTPUserLoggedIn()) return { first: 'signIn', text: message };
    const form = order.newBancardForm;
    // Open the card processor's window to pay. To enrol in automatic payment, continue on the card step instead,
    // because the customer only registers a card then.
    if (place === 'window' && ordered.payment.paymentFlowName !== 'autopayment' && form && !isProcessorBlocked) {
      const paid = { payment: ordered.payment, method };
      const work = () => this.payAtProcessor(paid, order.id, form);
      // The processor's window opens directly after the choice of the method. If the order has changed the amount, the
      // customer has to confirm it first.
      return { paid, work, newAmountNotice: ordered.payment === payment ? undefined : changeOf(ordered.payment) };
    }
    return {
      handOver: cardStepHandOver.of({
        ...ordered,
        method,
        methodLabel: label ?? '',
        details,
        // A message in the order says why the card processor can't be used. Remove the cards, so that the card step
        // shows this message instead.
        order: isProcessorBlocked ? { ...order, cards: [], newBancardForm: undefined } : order,
      }),
      fingerprint: (fingerprint && params?.fingerPrint?.link) || undefined,
    };
  }

  /** Pays in the card processor's window. Browsers allow the window only if it opens directly after a tap. */
  private async payAtProcessor(
    paid: Pick<TransactionProgress, 'payment' | 'method'>,
    purchaseOrderId: string,
    form: ProcessorCardForm,
  ): Promise<FollowingPage> {
    const left = this.processor.pay(form, 'bancardAsync');
    if (!left) throw new Unpaid(new NeedsTap({ message: 'Completa tu pago en la página segura de Bancard.' }));
    const endWatch = watchPayment({ orderId: purchaseOrderId, ...paid, subject: this.subjects.of(paid.payment) });
    // Keep the payment as pending when the card processor's window closes, because the page that finds out the outcome
    // may fail to open, or the customer may have left the payment.
    await left.finally(() => endWatch('unread'));
    return { handOver: progressHandOver.of({ ...paid, purchaseOrderId }) };
  }
}

const changeOf = ({ cost, formerCost }: OrderedPayment): string | undefined =>
  cost && formerCost && `El monto cambió: antes ${formerCost.text}, ahora ${cost.text}.`;
