/** Entry of a detail block: a label with its value. Pages create the entries, mostly from data of the back end. */
export interface LabelValueRow {
  /** Id of the entry. The id "include" marks an entry that shows images, whose addresses are in `value`. */
  id?: string;
  label?: string | null;
  value?: string | readonly string[] | null;
  isLabelTransRequired?: boolean;
  isValueTransRequired?: boolean;
  /** True for a card number, which is then masked. */
  isHalfCreditCardMaskRequired?: boolean;
  /** True if a long value is cut after two lines. A button with the label `moreButtonLabel` unfolds it. */
  canShowDataWithMoreOption?: boolean | null;
  moreButtonLabel?: string | null;
  isChoosePaymentMethodButton?: boolean;
  /**
   * Name of the entry's button. The button's click event contains it, so that the page knows which button was pressed.
   */
  clickEventName?: string;
}

/** Tells whether an entry has a value to show. An empty text counts as a value, unless `strict` is true. */
export function isValueRow({ value }: LabelValueRow, strict: boolean): boolean {
  return value !== undefined && value !== null && !(strict && value === '');
}
