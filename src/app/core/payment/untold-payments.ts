import type { PaymentMethodCode } from '../names/payments';
import { generateUUId } from '../state/uuid';
import {
  type UntoldPayment,
  asyncWompiApiData,
  paymentTypeForDeeplink,
  untoldPayments,
  userUUID,
} from '../storage/stored-keys';
import { isPageSeen } from '../ui/hide-page';
import { whenSeen } from '../ui/when-seen';
import type { PackagePurchase, PaidSubject, Payment, TopUp } from './payment';
import type { Outcome } from './payment-facts';

/*
 * Money may have moved, and the customer hasn't been told how that ended. What is needed to ask for it, and to go on
 * with it, goes with the order: another tab may pay something else meanwhile. The tab that will tell the end holds a
 * lock. Once no tab does, because the page was loaded anew, closed or left for a bank's, the next start asks and tells.
 */

/** What a press has set going, as far as it is known there. */
export interface PressedPayment {
  /** None for what is bought at once: nobody can be asked for it afterwards. */
  readonly orderId?: string;
  readonly payment?: Pick<Payment, 'paymentFlowName' | 'selectedAccountNumber'> &
    Pick<TopUp, 'thirdPartyNumber'> &
    Pick<PackagePurchase, 'renews'>;
  readonly method?: PaymentMethodCode;
  readonly payerAccount?: string;
  /** For the page that follows it after an outside one. */
  readonly subject?: PaidSubject;
  /** What the customer has yet to confirm here. */
  readonly actions?: UntoldPayment['actions'];
  /** The way back to that. */
  readonly link?: string;
}

/**
 * What the customer has been told: the end, or, without one, that this press has done nothing. Then the order stands as
 * it did before, and who followed it goes on. After a "warning" they know that it is under way, and the next start tells
 * how it ended. "unread" leaves even that to whoever asks next. A second call changes nothing.
 */
export type Told = (outcome?: Outcome | 'unread') => void;

const isNews = { isKnownUnderWay: undefined, unreadEnd: undefined };

export const lockOf = (id: string) => `kelda-payment-${id}`;

/**
 * From now on this tab follows the payment, until what it gives is called. An order may be followed by several at once,
 * as by a page and by the request that it sends: each adds what it knows.
 */
export function untilTold(pressed: PressedPayment = {}): Told {
  const user = userUUID.get() ?? '';
  const id = pressed.orderId || generateUUId();
  const before = untoldPayment(id);
  keepUntold(id, { ...recordOf(pressed), ...before, id, user, at: Date.now(), ...isNews });
  let unlock: () => void = () => undefined;
  const told = new Promise<void>((resolve) => (unlock = resolve));
  // Browsers without locks have another tab tell it, too.
  void (navigator as Partial<Navigator>).locks?.request(lockOf(id), { mode: 'shared' }, () => told);
  /** What is yet to be told, if anything. Who has been signed out meanwhile hears of it when they are back. */
  const leave = (news?: Partial<UntoldPayment>) => {
    const payment = news && untoldPayment(id);
    if (userUUID.get() === user) keepUntold(id, payment && { ...payment, ...news });
  };
  let isOver = false;
  return (outcome) => {
    if (isOver) return;
    isOver = true;
    const isUnderWay = outcome === 'warning';
    const end = () => {
      unlock();
      leave(isUnderWay ? { isKnownUnderWay: true } : outcome ? undefined : before);
    };
    if (outcome === 'unread') {
      unlock();
      return leave(isNews);
    }
    if (!outcome) return end();
    // Nobody has read it yet, and the app may be closed before they do.
    if (!isPageSeen() && !isUnderWay) leave({ unreadEnd: outcome });
    whenSeen(end);
  };
}

/** What was kept of an order whose end is unknown. */
export const untoldPayment = (id: string): UntoldPayment | undefined =>
  untoldPayments.get()?.find((payment) => payment.id === id);

/**
 * With what an order is paid whose outside page names no method. The browser's own note of that says what any tab chose
 * last: it is all there is of an order that an earlier version followed. A new account at Wompi has no order.
 */
export function methodUnderWay(orderId: string): PaymentMethodCode | undefined {
  if (!orderId && asyncWompiApiData.get()) return 'Async_Wompi';
  return untoldPayment(orderId)?.method ?? paymentTypeForDeeplink.get();
}

/** In place of what was kept of it. Without a record it is told. */
export function keepUntold(id: string, payment?: UntoldPayment): void {
  const others = (untoldPayments.get() ?? []).filter((other) => other.id !== id);
  const payments = payment ? [...others, payment] : others;
  untoldPayments.set(payments.length ? payments : undefined);
}

/** Nothing of the customer that no question needs, but for what the page that asks shows at its head. */
function recordOf(pressed: PressedPayment): Partial<UntoldPayment> {
  const { orderId, payment, method, payerAccount, subject, actions, link } = pressed;
  const { paymentFlowName: flow, selectedAccountNumber: account, thirdPartyNumber, renews } = payment ?? {};
  return orderId ? { flow, account, method, thirdPartyNumber, renews, payerAccount, subject, actions, link } : { flow };
}
