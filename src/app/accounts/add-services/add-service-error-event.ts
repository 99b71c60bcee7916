/** What keeps a form from linking an account, for the page's banner. */
export interface AddServiceErrorEvent {
  alertType: 'error' | 'info';
  /** Without one the banner has a text of its own. */
  message?: string | null;
  /** The account can only be linked through a line. */
  switchToMobile?: boolean;
}
