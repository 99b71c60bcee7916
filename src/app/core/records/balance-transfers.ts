import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';
import type { CheckTitles } from './orders';

/** Form that transfers balance from one line to another. */
export type BalanceTransferForm = BackendResponse<
  { balance?: BackendValue | null; fee?: BackendValue | null },
  {
    title?: BackendValue<string> | null;
    form?: {
      /** False if the line can't transfer balance at the moment. `message` contains the reason. */
      enableForm?: boolean | null;
      targetMsisdn?: TransferField | null;
      transferAmount?: TransferField | null;
    } | null;
    actions?: { submit?: BackendAction | null; messageAction?: BackendAction | null } | null;
    message?: string | null;
    /** Text below the form for transferring balance, as HTML. */
    footer?: string | null;
  }
>;

export interface TransferField extends BackendField {
  /** Hint below the field, which explains what to type. */
  description?: string | null;
}

export interface BalanceTransferRequest {
  targetMsisdn: string;
  amount: number | string;
}

/**
 * Answer that says whether a balance transfer is possible. It contains the details that the customer confirms, or the
 * reason why the transfer isn't possible.
 */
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
    /** Id of the back end's template for the message that contains the one-time code. */
    confirmation?: { otpTemplateId?: string | null } | null;
    actions?: Record<string, BackendAction | null | undefined> | null;
  }
>;
