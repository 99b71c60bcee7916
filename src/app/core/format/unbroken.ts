/** A back end's text for the screen, in which a sum, a card's number or an amount of data keeps to one line. */
export const unbroken = (text: string): string =>
  text.replace(/([$₡*.]|\bQ) (?=\d)|(\d) (?=(?:[KMGT]B|min|SMS)\b)/g, '$1$2\u00a0');
