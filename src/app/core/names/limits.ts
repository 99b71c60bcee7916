/** The window counts as desktop from this width on. */
export const DESKTOP_BREAKPOINT = 769;
/** The widgets of a tab stand in two columns from this width on. */
export const DESKTOP_WIDTH = 1234;
export const IFRAME_HEIGHT_OFFSET = 180;
/** Milliseconds. */
export const COMPRAS_REFRESH_DELAY = 30 * 60_000;
/** A maintenance message is cut to this many characters until it is opened. */
export const MAINTENANCE_MESSAGE_CHAR_LIMIT = 16;

/** At least 8 letters, digits and symbols, among them an upper-case and a lower-case letter, a digit and a symbol. */
export const PASSWORD_PATTERN =
  /^(?=.*[A-Z])(?=.*[a-z])(?=.*\d)(?=.*[^A-Za-z\d])[A-Za-z\d!@#$%^&*<>+=:;\\_/?'~{}(),.|[\]"`-]{8,}$/;

/** Shown when a widget's or download's failure has no text of its own. */
export const GENERIC_ERROR_MESSAGE =
  'En este momento no podemos obtener la información solicitada, por favor, intente de nuevo más tarde.';

/** Sign-in methods whose users are asked for the network-measurement consent. */
export const NETWORK_PRIVACY_METHODS = ['he', 'social', 'otp', 'phone'] as const;
