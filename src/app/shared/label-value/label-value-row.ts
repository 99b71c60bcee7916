/** One row of a detail block. Hosts build it, mostly from what the back end sends. */
export interface LabelValueRow {
  /** "include" marks a row of images, whose `value` is the list of their addresses. */
  id?: string;
  label?: string | null;
  value?: string | readonly string[] | null;
  isLabelTransRequired?: boolean;
  isValueTransRequired?: boolean;
  /** The value is a card number. */
  isHalfCreditCardMaskRequired?: boolean;
  /** A long value is folded to two lines, with a control of this label that unfolds it. */
  canShowDataWithMoreOption?: boolean | null;
  moreButtonLabel?: string | null;
  isChoosePaymentMethodButton?: boolean;
  /** Tells the host which button was pressed. */
  clickEventName?: string;
}

/** Strict blocks leave out a row whose value is empty; others keep it with an empty value. */
export function isValueRow({ value }: LabelValueRow, strict: boolean): boolean {
  return value !== undefined && value !== null && !(strict && value === '');
}
