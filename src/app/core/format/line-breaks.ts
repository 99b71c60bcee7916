/** Prevents line breaks within amounts, data volumes, and the numbers of cards and bills. */
export const keepAmountsTogether = (text: string): string =>
  text.replace(/([$₡*.]|\bQ) (?=\d)|(\d) (?=(?:[KMGT]B|min|SMS)\b)/g, '$1$2\u00a0').replace(/(\w)-(?=\d)/g, '$1\u2011');
