/** Window width in pixels from which the desktop layout applies. */
export const DESKTOP_BREAKPOINT = 769;
/** Window width in pixels from which a tab shows its widgets in two columns. */
export const DESKTOP_WIDTH = 1234;
export const IFRAME_HEIGHT_OFFSET = 180;
/** Milliseconds after which the offers of the purchases tab, and the widgets of all tabs, are old and load again. */
export const COMPRAS_REFRESH_DELAY = 30 * 60_000;
/** Number of characters that are shown of a maintenance message until the user opens it. */
export const MAINTENANCE_MESSAGE_CHAR_LIMIT = 16;
