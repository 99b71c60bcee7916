import { Injectable, signal } from '@angular/core';

/** What a pay button's work gives back when no money moved: the user closed a question, say. */
export const UNPAID = Symbol('unpaid');

/**
 * One press, one payment. What was sent is never sent again, by any screen, unless it is certain that it was not
 * paid: the work threw, or gave `UNPAID`. So the work itself must turn a lost answer into an outcome.
 *
 *     const end = await this.once.payOnce(payment, () => this.purchase.buy(verification));
 */
@Injectable({ providedIn: 'root' })
export class PayOnceService {
  private readonly sent = new WeakSet<object>();

  /** A payment is out: pay buttons are off. */
  readonly isPaying = signal(false);

  /** This very payment was sent before. There is nothing more to do for it: the way on leads to its tab. */
  wasSent(payment: object): boolean {
    return this.sent.has(payment);
  }

  /** Nothing when the press didn't count. */
  async payOnce<T>(payment: object, pay: () => Promise<T | typeof UNPAID>): Promise<T | undefined> {
    if (this.isPaying() || this.wasSent(payment)) return undefined;
    this.isPaying.set(true);
    this.sent.add(payment);
    try {
      const end = await pay();
      if (end !== UNPAID) return end as T;
      this.sent.delete(payment);
      return undefined;
    } catch (failure) {
      this.sent.delete(payment);
      throw failure;
    } finally {
      this.isPaying.set(false);
    }
  }
}
