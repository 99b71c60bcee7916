import type { BackendAction, BackendValue } from './backend';
import type { CardConfig, NoData } from './consumption';

/** The rows of the current bill, in display order; the named ones are also read by themselves. */
export interface BillData {
  /** Shown above the bill; `class` gives its look and icon. */
  alert?: BackendValue<string> & { class?: string };
  dueAmount?: BackendValue<number>;
  dueDate?: BackendValue<string>;
  isDelinquent?: BackendValue<boolean>;
  hasPayment?: BackendValue;
  invoiceId?: BackendValue;
  period?: BackendValue;
  billingAccountId?: BackendValue;
  billingCycle?: BackendValue;
  dueInvoicesCount?: BackendValue<number>;
  /** What a partial payment pays when its amount is fixed. */
  oldestPendingInvoiceAmount?: BackendValue<number>;
  noData?: NoData;
  [row: string]: BackendValue | undefined;
}

export interface BillPaymentOption {
  value: 'total' | 'partial';
  show?: boolean;
  label?: string;
  /** Partial payments only: the amount is typed. */
  isEditable?: boolean;
  placeholder?: string;
  minPayment?: number | string | null;
  maxPayment?: number | string | null;
}

type BillAction = 'showDetailWebComponent' | 'downloadUrl' | 'secondaryAction' | 'payment' | 'convergent';

export interface CurrentBill {
  data?: BillData;
  config?: CardConfig<BillAction> & { options?: { payment?: BillPaymentOption[] } };
  /** The other form of "nothing to show": its texts are in `error`. */
  noData?: NoData;
  error?: { title?: string; message?: string; actions?: { convergent?: BackendAction } };
  error_code?: string | number;
}
