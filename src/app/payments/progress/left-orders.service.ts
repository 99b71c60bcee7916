import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { type Observable, filter, firstValueFrom, map, timer } from 'rxjs';
import { AsyncOrdersApiService } from '@core/api/async-orders-api.service';
import { OrderPlacesService } from '@core/api/order-places.service';
import type { StatusQuestion } from '@core/api/order-addresses';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { WalletOrdersApiService } from '@core/api/wallet-orders-api.service';
import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import { type FollowedPayment, type Payment, isPurchase } from '@core/payment/payment';
import { factsOfMethod, isSettledHere } from '@core/payment/payment-facts';
import { keepUntold } from '@core/payment/untold-payments';
import { LeftPaymentService } from '@core/payment-flow/left-payment.service';
import { forgetOldPayments, keepUnderWay, knowsFollowed, leftPayments } from '@core/payment-flow/left-payments';
import type { OrderStatus } from '@core/records/orders';
import { SETTINGS } from '@core/settings';
import { DataService } from '@core/state/data.service';
import { type UntoldPayment, untoldPayments, userUUID } from '@core/storage/stored-keys';
import { whenSeen } from '@core/ui/when-seen';
import { type PollEnd, finalStates, pollOrder } from '../order/order-poll';
import { PayOnceService } from '../order/pay-once.service';

/** Milliseconds after which a customer hears that nothing is known yet. */
const PATIENCE = 4000;

interface Order {
  readonly id: string;
  readonly payment: FollowedPayment;
  readonly method: PaymentMethodCode;
}

/**
 * After a start or a sign-in: payments that no tab follows any more, as the app was closed, loaded anew or left before
 * their end was known. Their customer hears how each of them stands, on whichever page they have opened.
 */
@Injectable({ providedIn: 'root' })
export class LeftOrdersService {
  private readonly asyncOrders = inject(AsyncOrdersApiService);
  private readonly cardOrders = inject(PaymentsApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly leftPayment = inject(LeftPaymentService);
  private readonly once = inject(PayOnceService);
  private readonly places = inject(OrderPlacesService);
  private readonly walletOrders = inject(WalletOrdersApiService);
  private readonly accounts = toObservable(inject(DataService).accountList).pipe(filter((list) => list !== undefined));

  /** `isLedTo`: the customer is on the way back to that order, where they will read it. */
  async tell(isLedTo: (id: string) => boolean): Promise<void> {
    forgetOldPayments();
    const left = (await leftPayments()).filter(({ id }) => !isLedTo(id));
    const ends = new Map(left.map((payment) => [payment.id, this.endOf(payment)]));
    // Who hears nothing might pay again.
    const unknown = firstValueFrom(timer(PATIENCE).pipe(map((): PollEnd => ({ orderStatus: 'warning' }))));
    await this.tellNews(new Map([...ends].map(([id, end]) => [id, Promise.race([end, unknown])])), isLedTo);
    await this.tellNews(ends, isLedTo);
  }

  /** For who is about to pay: the same may be paid already. Nothing when all of its kind is decided. */
  async warningFor(payment: Payment): Promise<string | undefined> {
    if (!untoldPayments.get()) return undefined;
    await this.tell(() => false);
    const isUnderWay = untoldPayments.get()?.some((left) => left.user === userUUID.get() && isAlike(left, payment));
    return isUnderWay ? this.leftPayment.textOf(payment, 'warning') : undefined;
  }

  private async tellNews(
    ends: ReadonlyMap<string, Promise<PollEnd | undefined>>,
    isLedTo: (id: string) => boolean,
  ): Promise<void> {
    await Promise.all(ends.values());
    await new Promise<void>(whenSeen);
    const texts: string[] = [];
    // A page may have taken one up again meanwhile, or another tab have told it.
    for (const payment of await leftPayments()) {
      const end = await ends.get(payment.id);
      const text = end && !isLedTo(payment.id) && this.told(payment, end);
      if (text) texts.push(text);
    }
    this.leftPayment.tellAll(texts);
  }

  /** What is news of it. */
  private told(payment: UntoldPayment, { orderStatus, answer }: PollEnd): string | undefined {
    const { id, flow: paymentFlowName = 'factura', at, isKnownUnderWay } = payment;
    const isUnderWay = orderStatus === 'warning';
    if (isUnderWay && payment.account) keepUnderWay(payment);
    else keepUntold(id);
    if (isUnderWay && isKnownUnderWay) return undefined;
    if (orderStatus === 'success') this.once.mayBePaid();
    const text = this.leftPayment.textOf({ paymentFlowName }, orderStatus, answer !== undefined);
    return at ? `${dateText(at)}: ${text}` : text;
  }

  /** Nothing when the session ended. What has no order, or was paid by an account that is gone, can't be asked for. */
  private async endOf(left: UntoldPayment): Promise<PollEnd | undefined> {
    if (left.unreadEnd) return { orderStatus: left.unreadEnd };
    const order = orderOf(left);
    if (!order) return { orderStatus: 'warning' };
    await firstValueFrom(this.accounts);
    if (!this.places.payerOf(order.payment)) return { orderStatus: 'warning' };
    const plan = {
      ask: (question: StatusQuestion) => this.ask(order, question),
      finalStates: finalStates.leftOrders(order.method, this.country),
      checks: 1,
      // Another tab may still pay it.
      settles: isSettledHere(order.method) && knowsFollowed(),
    };
    return firstValueFrom(pollOrder(plan), { defaultValue: undefined });
  }

  private ask({ id, payment, method }: Order, question: StatusQuestion): Observable<OrderStatus> {
    const { group, place } = factsOfMethod(method);
    if (group === 'wallet') return this.walletOrders.status(payment, id, method, question);
    if (group === 'card' && place !== 'window') return this.cardOrders.cardOrderStatus(payment, id, question);
    return this.asyncOrders.progress(payment, id, method, question);
  }
}

/** The same debt, or a purchase of the same kind for the same line. */
function isAlike({ flow, account, thirdPartyNumber: line }: UntoldPayment, payment: Payment): boolean {
  const { paymentFlowName, selectedAccountNumber } = payment;
  const isForSameLine = !isPurchase(payment) || (line ?? '') === (payment.thirdPartyNumber ?? '');
  return flow === paymentFlowName && account === selectedAccountNumber && isForSameLine;
}

function orderOf({ id, flow, account, method, thirdPartyNumber, renews }: UntoldPayment): Order | undefined {
  if (!account || !method || !hasOrders(flow)) return undefined;
  const payment = { paymentFlowName: flow, selectedAccountNumber: account, thirdPartyNumber, renews };
  return { id, payment, method };
}

const hasOrders = (flow: PaymentFlowName | undefined): flow is FollowedPayment['paymentFlowName'] =>
  flow === 'compras' || flow === 'recargas' || flow === 'factura' || flow === 'autoPacks';

const dateText = (time: number): string =>
  new Date(time).toLocaleString('es', { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' });
