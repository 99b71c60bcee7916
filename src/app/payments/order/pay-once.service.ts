import { Injectable, inject, signal } from '@angular/core';
import { Unpaid } from '@core/api/paying-request';
import type { Payment } from '@core/payment/payment';
import { PurchaseStateService } from '@core/state/purchase-state.service';

/**
 * One press, one payment. What was sent is never sent again, by any screen, unless the work threw `Unpaid`: any other
 * end, a fault of the app's own among them, leaves it open whether money has moved.
 */
@Injectable({ providedIn: 'root' })
export class PayOnceService {
  private readonly purchase = inject(PurchaseStateService);
  private readonly sent = new WeakSet<object>();

  /** A payment is out: pay buttons are off. */
  readonly isPaying = signal(false);

  /** This very payment was sent before. There is nothing more to do for it: the way on leads to its tab. */
  wasSent(payment: object): boolean {
    return this.sent.has(firstOf(payment));
  }

  /** It is paid elsewhere from now on, or its end has become known there: it counts as sent. */
  leave(payment: object): void {
    this.sent.add(firstOf(payment));
    this.mayBePaid();
  }

  /** Outside the app, for all that is known here: what widgets loaded before is old. */
  mayBePaid(): void {
    this.purchase.notePaid();
  }

  /** What the press did was no payment yet. */
  reopen(payment: object): void {
    this.sent.delete(firstOf(payment));
  }

  /** Nothing when the press didn't count. */
  async payOnce<T>(payment: object, pay: () => Promise<T>): Promise<T | undefined> {
    if (this.isPaying() || this.wasSent(payment)) return undefined;
    this.isPaying.set(true);
    this.sent.add(firstOf(payment));
    try {
      return await pay();
    } catch (failure) {
      if (failure instanceof Unpaid) this.sent.delete(firstOf(payment));
      throw failure;
    } finally {
      if (this.wasSent(payment)) this.mayBePaid();
      this.isPaying.set(false);
    }
  }
}

/** What was made anew since, with another amount, is the same payment. */
const firstOf = (payment: Pick<Payment, 'madeFrom'>): object => payment.madeFrom ?? payment;
