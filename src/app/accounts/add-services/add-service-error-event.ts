/** Reason why a form could not link an account, for the page's banner. */
export interface AddServiceErrorEvent {
  alertType: 'error' | 'info';
  /** Text of the banner. If it is missing, the page uses a default text. */
  message?: string | null;
  /** True if the account can only be linked through a mobile line. */
  switchToMobile?: boolean;
}
