/** One row of a detail block. Hosts create it, mostly from data of the back end. */
export interface LabelValueRow {
  /** "include" marks a row of images, whose `value` is the list of their addresses. */
  id?: string;
  label?: string | null;
  value?: string | readonly string[] | null;
  isLabelTransRequired?: boolean;
  isValueTransRequired?: boolean;
  /** Masks the value, which is a card number. */
  isHalfCreditCardMaskRequired?: boolean;
  /** Cuts a long value after two lines. A button with the label `moreButtonLabel` unfolds it. */
  canShowDataWithMoreOption?: boolean | null;
  moreButtonLabel?: string | null;
  isChoosePaymentMethodButton?: boolean;
  /** Tells the host which button was pressed. */
  clickEventName?: string;
}

/** Whether a row has a value to show. An empty value counts, except in a strict block. */
export function isValueRow({ value }: LabelValueRow, strict: boolean): boolean {
  return value !== undefined && value !== null && !(strict && value === '');
}
