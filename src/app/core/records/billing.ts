import type { BackendAction, BackendValue, ListOf } from './backend';
import type { CardConfig, NoData } from './consumption';

/** The rows of the current bill, in display order; the named ones are also read by themselves. */
export interface BillData {
  /** Shown above the bill; `class` gives its look and icon. */
  alert?: (BackendValue<string> & { class?: string | null }) | null;
  dueAmount?: BackendValue<number> | null;
  dueDate?: BackendValue<string> | null;
  isDelinquent?: BackendValue<boolean> | null;
  hasPayment?: BackendValue | null;
  invoiceId?: BackendValue | null;
  period?: BackendValue | null;
  billingAccountId?: BackendValue | null;
  billingCycle?: BackendValue | null;
  dueInvoicesCount?: BackendValue<number> | null;
  /** What a partial payment pays when its amount is fixed. */
  oldestPendingInvoiceAmount?: BackendValue<number> | null;
  noData?: NoData | null;
  [row: string]: BackendValue | undefined | null;
}

export interface BillPaymentOption {
  value?: 'total' | 'partial' | null;
  show?: boolean | null;
  label?: string | null;
  /** Partial payments only: the amount is typed. */
  isEditable?: boolean | null;
  placeholder?: string | null;
  minPayment?: number | string | null;
  maxPayment?: number | string | null;
}

type BillAction = 'showDetailWebComponent' | 'downloadUrl' | 'secondaryAction' | 'payment' | 'convergent';

export interface CurrentBill {
  data?: BillData | null;
  config?: (CardConfig<BillAction> & { options?: { payment?: ListOf<BillPaymentOption> } | null }) | null;
  /** The other form of "nothing to show": its texts are in `error`. */
  noData?: NoData | null;
  error?: {
    title?: string | null;
    message?: string | null;
    actions?: { convergent?: BackendAction | null } | null;
  } | null;
  error_code?: string | number | null;
}
