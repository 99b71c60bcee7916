import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { CardConfig, NoData } from './consumption';

/** The rows of the current bill, in display order; the named ones are also read by themselves. */
export interface BillData {
  /** Shown above the bill; `class` gives its look and icon. */
  alert?: (BackendValue<string> & { class?: string | null }) | null;
  dueAmount?: BackendValue<number | string> | null;
  dueDate?: BackendValue<string> | null;
  isDelinquent?: BackendValue<boolean> | null;
  hasPayment?: BackendValue | null;
  invoiceId?: BackendValue | null;
  period?: BackendValue | null;
  billingAccountId?: BackendValue | null;
  billingCycle?: BackendValue | null;
  dueInvoicesCount?: BackendValue<number | string> | null;
  /** What a partial payment pays when its amount is fixed. */
  oldestPendingInvoiceAmount?: BackendValue<number | string> | null;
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

export interface CurrentBill extends MaybeWithoutBill {
  data?: BillData | null;
  config?: (CardConfig<BillAction> & { options?: { payment?: ListOf<BillPaymentOption> } | null }) | null;
}

/** An account without bills says so in its `data`, or here. */
export interface MaybeWithoutBill {
  data?: { noData?: NoData | null } | null;
  config?: CardConfig<'convergent'> | null;
  /** Its texts are in `error`. */
  noData?: NoData | null;
  error?: {
    title?: string | null;
    message?: string | null;
    actions?: { convergent?: BackendAction | null } | null;
  } | null;
  error_code?: string | number | null;
}

/** One file of one invoice, where each lists its own. */
export interface InvoiceFileOption {
  show?: boolean | null;
  label?: string | null;
  buttonLabel?: string | null;
  /** The kind of file. */
  extensionType?: string | null;
  /** Its part of the address. */
  pathExt?: string | null;
  /** It is saved without being opened. */
  download?: boolean | null;
}

/** The files that all invoices can have, where they list none: PDF, KUDE and XML. */
export type InvoiceFileAction = 'downloadUrl' | 'secondaryAction' | 'tertiaryAction';

/** Its `downloadUrl`, `secondaryAction` and `tertiaryAction` have a value when it has that file. */
export interface Invoice extends Partial<Record<InvoiceFileAction, BackendValue | null>> {
  invoiceId?: BackendValue<string | number> | null;
  invoiceAmount?: BackendValue | null;
  dueAmount?: BackendValue | null;
  /** `endDateTime` ("2026-03-31…") names its month. */
  billingCycle?: BackendValue<{ startDateTime?: string | null; endDateTime?: string | null }> | null;
  dueDate?: BackendValue | null;
  description?: BackendValue | null;
  invoiceType?: BackendValue | null;
  hasPayment?: BackendValue<boolean> | null;
  /** Of a home account; other accounts have a `billingPeriod`. */
  period?: BackendValue | null;
  billingPeriod?: BackendValue | null;
  downloadFile?: ListOf<InvoiceFileOption>;
}

/** All invoices of an account, in the order to show them in. The addresses of files have places to fill in. */
export interface InvoiceHistory extends MaybeWithoutBill {
  data?: { invoiceList?: ListOf<Invoice>; noData?: NoData | null } | null;
  config?: CardConfig<InvoiceFileAction | 'showAll' | 'showDetail' | 'download' | 'convergent'> | null;
}

/** The card that invites to pay the bills of several accounts at once. */
export type SeveralBillsCard = BackendResponse<
  { noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    /** A badge beside the title. */
    bannerTitle?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    action?: BackendValue<string> | null;
  }
>;

interface OpenBill {
  /** Orders name the bill by its `formattedValue`. */
  invoiceId?: BackendValue | null;
  /** `value`: it can be paid with the others; `show`: the customer may leave it out. */
  selected?: BackendValue<boolean> | null;
  dueAmount?: BackendValue<number | string> | null;
  dueDate?: BackendValue<string> | null;
}

/** The open bills of all accounts of the user. */
export type OpenBills = BackendResponse<
  {
    home?: ListOf<OpenBill & { address?: BackendValue<string> | null; billingAccountId?: BackendValue | null }>;
    mobile?: ListOf<OpenBill & { billingType?: BackendValue<string> | null; targetMsisdn?: BackendValue | null }>;
  },
  {
    title?: BackendValue<string> | null;
    description?: string | null;
    homeTitle?: BackendValue<string> | null;
    mobileTitle?: BackendValue<string> | null;
    totalTitle?: BackendValue<string> | null;
    actions?: { payment?: BackendAction | null } | null;
  }
>;

/** Bills that are paid together, by their ids. */
export interface PaidTogether {
  readonly home: readonly string[];
  readonly mobile: readonly string[];
}
