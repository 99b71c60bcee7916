/** Reason why a form could not link an account. The page that contains the form shows it in its banner. */
export interface AddServiceErrorEvent {
  alertType: 'error' | 'info';
  /** Text of the banner. If it is missing, the page uses a default text. */
  message?: string | null;
  /** True if the user has to link their mobile line instead of this account. The page then opens the form for lines. */
  switchToMobile?: boolean;
}
