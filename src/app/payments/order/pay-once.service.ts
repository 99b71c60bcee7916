import { Injectable, inject, signal } from '@angular/core';
import { Unpaid } from '@core/api/paying-request';
import type { Payment } from '@core/payment/payment';
import { PurchaseStateService } from '@core/state/purchase-state.service';

/**
 * Makes sure that one press makes one payment. A payment that was sent can't be sent again on any page, because money
 * may have moved. It can only be repeated after the error `Unpaid`, which means that nothing was paid.
 */
@Injectable({ providedIn: 'root' })
export class PayOnceService {
  private readonly purchase = inject(PurchaseStateService);
  private readonly sent = new WeakSet<object>();

  /** Whether a payment is being made. All pay buttons are disabled meanwhile. */
  readonly isPaying = signal(false);

  /**
   * Whether this payment was sent before. If so, its steps can't be opened again, so that the customer doesn't pay
   * twice.
   */
  wasSent(payment: object): boolean {
    return this.sent.has(firstOf(payment));
  }

  /** Records that a bank's page or another app has opened for a payment, because the customer may have paid there. */
  markSent(payment: object): void {
    this.sent.add(firstOf(payment));
    this.refreshWidgets();
  }

  /** Makes widgets load their data again, because money may have moved outside the app. */
  refreshWidgets(): void {
    this.purchase.markPaid();
  }

  /** Allows the payment to be sent again, because the customer has paid nothing yet. */
  allowAgain(payment: object): void {
    this.sent.delete(firstOf(payment));
  }

  /**
   * Makes a payment by calling `pay`. Returns undefined without calling it if this payment was sent before, or if
   * another one is being made.
   */
  async run<T>(payment: object, pay: () => Promise<T>): Promise<T | undefined> {
    if (this.isPaying() || this.wasSent(payment)) return undefined;
    this.isPaying.set(true);
    this.sent.add(firstOf(payment));
    try {
      return await pay();
    } catch (failure) {
      if (failure instanceof Unpaid) this.sent.delete(firstOf(payment));
      throw failure;
    } finally {
      if (this.wasSent(payment)) this.refreshWidgets();
      this.isPaying.set(false);
    }
  }
}

/**
 * Returns the object that identifies a payment. If the amount changes, the app copies the payment; the copy's field
 * `madeFrom` contains the original object.
 */
const firstOf = (payment: Pick<Payment, 'madeFrom'>): object => payment.madeFrom ?? payment;
