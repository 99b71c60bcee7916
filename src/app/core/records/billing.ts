import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { CardConfig, NoData } from './consumption';

/** Fields of the current bill. The billing widget lists them in the order in which the back end sends them. */
export interface BillData {
  /** Message above the bill. `class` chooses its look and icon. */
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
  /** Amount of a partial payment if the customer can't change it. */
  oldestPendingInvoiceAmount?: BackendValue<number | string> | null;
  noData?: NoData | null;
  [row: string]: BackendValue | undefined | null;
}

export interface BillPaymentOption {
  value?: 'total' | 'partial' | null;
  show?: boolean | null;
  label?: string | null;
  /** True if the customer types the amount to pay. Only the option for partial payments has this field. */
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

/** Answer that may say that the account has no bills: in `data.noData`, or in `noData` at the top level. */
export interface MaybeWithoutBill {
  data?: { noData?: NoData | null } | null;
  config?: CardConfig<'convergent'> | null;
  /** Set if the account has no bills. The texts to show then are in `error`. */
  noData?: NoData | null;
  error?: {
    title?: string | null;
    message?: string | null;
    actions?: { convergent?: BackendAction | null } | null;
  } | null;
  error_code?: string | number | null;
}

/** File of an invoice that the customer can download. Only used in countries where each invoice lists its files. */
export interface InvoiceFileOption {
  show?: boolean | null;
  label?: string | null;
  buttonLabel?: string | null;
  /** Type of the invoice's file, such as "pdf". */
  extensionType?: string | null;
  /** Text that replaces the placeholder `{pathExtension}` in the address of the invoice's file, such as "pdf". */
  pathExt?: string | null;
  /** True if the app should save the invoice's file instead of opening it. */
  download?: boolean | null;
}

/**
 * Names of the actions that download an invoice as PDF, as KUDE (another PDF file) and as XML. Only used in countries
 * where invoices don't list their files.
 */
export type InvoiceFileAction = 'downloadUrl' | 'secondaryAction' | 'tertiaryAction';

/** Invoice of an account. The fields named in `InvoiceFileAction` are only set for files that can be downloaded. */
export interface Invoice extends Partial<Record<InvoiceFileAction, BackendValue | null>> {
  invoiceId?: BackendValue<string | number> | null;
  invoiceAmount?: BackendValue | null;
  dueAmount?: BackendValue | null;
  /** Billing cycle. The month of `endDateTime` ("2026-03-31…") is the invoice's month. */
  billingCycle?: BackendValue<{ startDateTime?: string | null; endDateTime?: string | null }> | null;
  dueDate?: BackendValue | null;
  description?: BackendValue | null;
  invoiceType?: BackendValue | null;
  hasPayment?: BackendValue<boolean> | null;
  /** Billing period of an invoice for a home account. Invoices for other accounts have `billingPeriod`. */
  period?: BackendValue | null;
  billingPeriod?: BackendValue | null;
  downloadFile?: ListOf<InvoiceFileOption>;
}

/** Invoices of an account, in display order. The addresses of their files contain placeholders. */
export interface InvoiceHistory extends MaybeWithoutBill {
  data?: { invoiceList?: ListOf<Invoice>; noData?: NoData | null } | null;
  config?: CardConfig<InvoiceFileAction | 'showAll' | 'showDetail' | 'download' | 'convergent'> | null;
}

/** Widget that offers to pay the bills of several accounts at once. */
export type SeveralBillsCard = BackendResponse<
  { noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    /** Badge next to the widget's title. */
    bannerTitle?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    action?: BackendValue<string> | null;
  }
>;

interface OpenBill {
  /** Id of the bill. Requests that pay the bill contain the `formattedValue` of this id. */
  invoiceId?: BackendValue | null;
  /** Whether the bill can be paid together with others (`value`), and whether the customer can deselect it (`show`). */
  selected?: BackendValue<boolean> | null;
  dueAmount?: BackendValue<number | string> | null;
  dueDate?: BackendValue<string> | null;
}

/** Unpaid bills of all accounts of the user. */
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

/** Ids of the bills that one payment pays together. */
export interface PaidTogether {
  readonly home: readonly string[];
  readonly mobile: readonly string[];
}
