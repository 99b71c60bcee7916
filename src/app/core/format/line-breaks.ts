/** Keeps amounts, volumes of data, and the numbers of cards and bills from breaking at the end of a line. */
export const keepAmountsTogether = (text: string): string =>
  text.replace(/([$₡*.]|\bQ) (?=\d)|(\d) (?=(?:[KMGT]B|min|SMS)\b)/g, '$1$2\u00a0').replace(/(\w)-(?=\d)/g, '$1\u2011');
