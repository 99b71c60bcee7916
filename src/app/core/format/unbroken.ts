/** A text for the screen, in which a sum, an amount of data, or the number of a card or bill keeps to one line. */
export const unbroken = (text: string): string =>
  text.replace(/([$₡*.]|\bQ) (?=\d)|(\d) (?=(?:[KMGT]B|min|SMS)\b)/g, '$1$2\u00a0').replace(/(\w)-(?=\d)/g, '$1\u2011');
