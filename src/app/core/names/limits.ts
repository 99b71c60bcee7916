/** The window counts as desktop from this width on. */
export const DESKTOP_BREAKPOINT = 769;
/** The widgets of a tab stand in two columns from this width on. */
export const DESKTOP_WIDTH = 1234;
export const IFRAME_HEIGHT_OFFSET = 180;
/** Milliseconds. */
export const COMPRAS_REFRESH_DELAY = 30 * 60_000;
/** A maintenance message is cut to this many characters until it is opened. */
export const MAINTENANCE_MESSAGE_CHAR_LIMIT = 16;
