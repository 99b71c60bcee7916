import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';
import type { CheckTitles } from './orders';

/** The form in which a line's balance is sent to another line. */
export type BalanceTransferForm = BackendResponse<
  { balance?: BackendValue | null; fee?: BackendValue | null },
  {
    title?: BackendValue<string> | null;
    form?: {
      /** False while nothing can be sent; `message` says why. */
      enableForm?: boolean | null;
      targetMsisdn?: TransferField | null;
      transferAmount?: TransferField | null;
    } | null;
    actions?: { submit?: BackendAction | null; messageAction?: BackendAction | null } | null;
    message?: string | null;
    /** Markup. */
    footer?: string | null;
  }
>;

export interface TransferField extends BackendField {
  /** Helps to fill it in. */
  description?: string | null;
}

export interface BalanceTransferRequest {
  targetMsisdn: string;
  amount: number | string;
}

/** What the back end makes of a number and an amount: what is sent, or what is wrong with them. */
export type CheckedTransfer = BackendResponse<
  CheckTitles & {
    targetMsisdn?: BackendValue<number | string> | null;
    transferAmount?: BackendValue<number | string> | null;
    [detail: string]: BackendValue | null | undefined;
  },
  {
    result?: 'success' | 'fail' | null;
    description?: BackendValue<string> | string | null;
    footer?: string | null;
    /** Names the message in which the code is sent. */
    confirmation?: { otpTemplateId?: string | null } | null;
    actions?: Record<string, BackendAction | null | undefined> | null;
  }
>;
