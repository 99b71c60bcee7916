import type { PendingState } from '../../storage/stored-keys';

/**
 * Event in the life of a pending payment.
 *
 * - "opened": a page opens on which the customer can pay, but the app itself sends no payment.
 * - "sent": the app is about to send a request that may charge the customer, or to open a page that may.
 * - "arranged": the customer says that they have paid outside the app, or has saved what they need for it.
 * - "succeeded", "failed": the app has found out how the payment ended.
 * - "read": the customer has read what the app knows about the payment.
 */
export type PaymentEvent = 'opened' | 'sent' | 'arranged' | 'succeeded' | 'failed' | 'read';

/**
 * State that follows each event. The record of the payment is deleted after "gone". Events that aren't listed change
 * nothing. docs/architecture.md shows the same table with what the customer reads.
 */
const life: Readonly<Record<PendingState, Partial<Record<PaymentEvent, PendingState | 'gone'>>>> = {
  opened: { sent: 'unknown', arranged: 'underWay', succeeded: 'success', failed: 'gone' },
  unknown: { succeeded: 'success', failed: 'failed', read: 'underWay' },
  underWay: { sent: 'unknown', succeeded: 'success', failed: 'failed' },
  success: { read: 'gone' },
  failed: { opened: 'opened', sent: 'unknown', succeeded: 'success', read: 'gone' },
};

export const stateAfter = (state: PendingState, event: PaymentEvent): PendingState | 'gone' =>
  life[state][event] ?? state;
