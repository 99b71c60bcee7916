import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { type Observable, filter, firstValueFrom, map, timer } from 'rxjs';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import type { StatusQuestion } from '@core/api/order-addresses';
import { OrderAddressPartsService } from '@core/api/order-address-parts.service';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { QrOrdersApiService } from '@core/api/qr-orders-api.service';
import { WalletOrdersApiService } from '@core/api/wallet-orders-api.service';
import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import type { FollowedPayment } from '@core/payment/payment';
import { factsOfMethod, isSettledHere } from '@core/payment/payment-facts';
import { notePaymentEvent, noteRead } from '@core/payment/pending/pending-payments';
import {
  canSeeOtherTabs,
  cardWindowLock,
  heldLocks,
  pendingPayment,
  setPendingPayment,
  unwatchedPayments,
} from '@core/payment/pending/pending-records';
import { canBePaidOutside, forgetOldPayments, isOld } from '@core/payment/pending/pending-rules';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import type { OrderStatus } from '@core/records/orders';
import { SETTINGS } from '@core/settings';
import { DataService } from '@core/state/data.service';
import { type PendingPayment, type PendingState, pendingPayments } from '@core/storage/stored-keys';
import { hasTimeToRead } from '@core/ui/when-read';
import { whenPageVisible } from '@core/ui/when-page-visible';
import { type PollEnd, finalStates, pollOrder } from './order-poll';
import { PayOnceService } from './pay-once.service';

/** Milliseconds to wait for the outcome of pending payments before the customer is told that it isn't known yet. */
const PATIENCE = 4000;

interface Order {
  readonly id: string;
  readonly payment: FollowedPayment;
  readonly method: PaymentMethodCode;
}

/**
 * Asks the back end for the outcome of pending payments that no browser tab watches any more, because the app was
 * closed, reloaded or left too early. Shows the outcome on whichever page is open.
 */
@Injectable({ providedIn: 'root' })
export class PendingOrdersService {
  private readonly asyncOrders = inject(AsyncOrdersApiService);
  private readonly cardOrders = inject(PaymentsApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly payOnce = inject(PayOnceService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly addressParts = inject(OrderAddressPartsService);
  private readonly qrOrders = inject(QrOrdersApiService);
  private readonly walletOrders = inject(WalletOrdersApiService);
  private readonly accounts = toObservable(inject(DataService).accountList).pipe(filter((list) => list !== undefined));

  /** States of payments that a toast is telling the customer now, by the ids of their records. */
  private readonly beingRead = new Map<string, PendingState | undefined>();
  private questions: Promise<unknown> = Promise.resolve();

  /** Resolves when the back end has answered the latest questions for outcomes, or is late. */
  answered(): Promise<unknown> {
    return this.questions;
  }

  /**
   * Shows the outcomes of pending payments that the customer doesn't know yet. Skips an order if `isOpening` returns
   * true for it, because a page that shows its outcome is about to open.
   */
  async showOutcomes(isOpening: (id: string) => boolean = () => false): Promise<void> {
    if (!pendingPayments.get()) return;
    forgetOldPayments();
    const left = (await unwatchedPayments()).filter(({ id }) => !isOpening(id));
    const ends = new Map(left.map((payment) => [payment.id, this.endOf(payment)]));
    // If the back end answers late, say that the outcome is still unknown. Otherwise customers might pay again.
    const unknown = firstValueFrom(timer(PATIENCE).pipe(map((): PollEnd => ({ orderStatus: 'warning' }))));
    const first = this.takeIn(new Map([...ends].map(([id, end]) => [id, Promise.race([end, unknown])])), isOpening);
    this.questions = first;
    await this.tell(await first);
    await this.tell(await this.takeIn(ends, isOpening));
  }

  /** Updates the records of pending payments. Returns the messages to show, by the ids of the records. */
  private async takeIn(
    ends: ReadonlyMap<string, Promise<PollEnd | undefined>>,
    isOpening: (id: string) => boolean,
  ): Promise<ReadonlyMap<string, string>> {
    await Promise.all(ends.values());
    const messages = new Map<string, string>();
    // Read the list of pending payments again: another page may have begun to watch one of them meanwhile, or the app
    // may have shown its outcome in another browser tab.
    for (const payment of await unwatchedPayments()) {
      const end = await ends.get(payment.id);
      const text = end && !isOpening(payment.id) && this.messageOf(payment, end);
      if (text) messages.set(payment.id, text);
    }
    return messages;
  }

  /** Shows messages about pending payments, and notes that the customer has read them. */
  private async tell(messages: ReadonlyMap<string, string>): Promise<void> {
    if (!messages.size) return;
    const told = [...messages.keys()].map((id) => [id, pendingPayment(id)?.state] as const);
    for (const [id, state] of told) this.beingRead.set(id, state);
    await new Promise<void>(whenPageVisible);
    this.outcomes.showTexts([...messages.values()]);
    const isRead = await hasTimeToRead();
    for (const [id, state] of told) {
      this.beingRead.delete(id);
      if (isRead) noteRead(id, state);
    }
  }

  /**
   * Updates the stored record of a pending payment. Returns the message to show, or undefined if the customer needs
   * none.
   */
  private messageOf(payment: PendingPayment, { orderStatus, answer }: PollEnd): string | undefined {
    const { id, state, flow: paymentFlowName = 'factura', method, subject, at } = payment;
    const isUnderWay = orderStatus === 'warning';
    if (!isUnderWay) notePaymentEvent(id, orderStatus === 'success' ? 'succeeded' : 'failed');
    else if (state !== 'unknown' && isOld(payment)) setPendingPayment(id);
    if (orderStatus === 'success') this.payOnce.refreshWidgets();
    // Show no message about an order that was opened but not paid, or if the customer already knows that the payment is
    // in progress.
    if (state === 'opened' ? orderStatus !== 'success' : isUnderWay && state === 'underWay') return undefined;
    if (this.beingRead.has(id) && this.beingRead.get(id) === pendingPayment(id)?.state) return undefined;
    return this.outcomes.textOf({ paymentFlowName, method, subject, at }, orderStatus, answer !== undefined);
  }

  /**
   * Asks for the outcome of a pending payment. The outcome stays unknown ("warning") if the payment has no order, or if
   * the user has removed the account that was selected when they paid. Returns undefined if the session ended.
   */
  private async endOf(pending: PendingPayment): Promise<PollEnd | undefined> {
    const { state } = pending;
    if (state === 'success' || state === 'failed') return { orderStatus: state };
    const order = orderOf(pending);
    if (!order || (state === 'opened' && !canBePaidOutside(pending))) return { orderStatus: 'warning' };
    await firstValueFrom(this.accounts);
    if (!this.addressParts.payerOf(order.payment)) return { orderStatus: 'warning' };
    const plan = {
      ask: (question: StatusQuestion) => this.ask(order, question),
      finalStates: finalStates.pendingPayments(order.method, this.country),
      checks: 1,
      // A request for the outcome may close the order. Allow that only if the browser tells which payments other
      // browser tabs watch, because the customer may still be paying this order in one of them.
      settles: canSeeOtherTabs() && isSettledHere(order.method, (await heldLocks()).includes(cardWindowLock)),
    };
    return firstValueFrom(pollOrder(plan), { defaultValue: undefined });
  }

  private ask({ id, payment, method }: Order, question: StatusQuestion): Observable<OrderStatus> {
    const { group, place } = factsOfMethod(method);
    if (group === 'qr') return this.qrOrders.status(payment, id, question);
    if (group === 'wallet') return this.walletOrders.status(payment, id, method, question);
    if (group === 'card' && place !== 'window') return this.cardOrders.cardOrderStatus(payment, id, question);
    return this.asyncOrders.progress(payment, id, method, question);
  }
}

function orderOf({ id, flow, account, method, thirdPartyNumber, renews }: PendingPayment): Order | undefined {
  if (!account || !method || !hasOrders(flow)) return undefined;
  const payment = { paymentFlowName: flow, selectedAccountNumber: account, thirdPartyNumber, renews };
  return { id, payment, method };
}

const hasOrders = (flow: PaymentFlowName | undefined): flow is FollowedPayment['paymentFlowName'] =>
  flow === 'compras' || flow === 'recargas' || flow === 'factura' || flow === 'autoPacks';
