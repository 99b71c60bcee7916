import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';
import type { CheckTitles } from './orders';

/** Form that transfers balance from one line to another. */
export type BalanceTransferForm = BackendResponse<
  { balance?: BackendValue | null; fee?: BackendValue | null },
  {
    title?: BackendValue<string> | null;
    form?: {
      /** False while no transfer is possible. `message` contains the reason. */
      enableForm?: boolean | null;
      targetMsisdn?: TransferField | null;
      transferAmount?: TransferField | null;
    } | null;
    actions?: { submit?: BackendAction | null; messageAction?: BackendAction | null } | null;
    message?: string | null;
    /** Text below the form, as HTML. */
    footer?: string | null;
  }
>;

export interface TransferField extends BackendField {
  /** Hint for filling in the field. */
  description?: string | null;
}

export interface BalanceTransferRequest {
  targetMsisdn: string;
  amount: number | string;
}

/**
 * Answer to the check of a number and an amount: the transfer that the customer confirms, or the reason why it isn't
 * possible.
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
    /** Id of the template for the message that sends the one-time code. */
    confirmation?: { otpTemplateId?: string | null } | null;
    actions?: Record<string, BackendAction | null | undefined> | null;
  }
>;
