/**
 * What `npm test` walks: every kind of method, every kind of mishap, and the forms of answers that once misled the app.
 * A walk belongs here once it holds many times in a row, also on a busy machine.
 */
const walks: Readonly<Record<string, readonly string[]>> = {
  'PA, a package with creditCard': [
    'nothing goes wrong',
    'they press twice',
    'scripts come late',
    'the details fails without a word',
    'the order is lost before it was handled',
    'the payment is lost after it was handled',
    'the payment is sent again by the browser',
    'the payment is refused',
    'the state is lost after it was handled',
    'the state fails',
    'they go back at "verification"',
    'they reload at "cardStep"',
    'they buy something else in another tab at "verification"',
    'amount without formattedValue',
    'error 00 beside a success',
  ],
  'PA, a package with coreBalance': [
    'they press twice',
    'the purchase is lost after it was handled',
    'the purchase is sent again by the browser',
    'the purchase is refused without a word',
    'the purchase fails after it was handled',
    'they go back right after pressing at "verification"',
    'they reload right after pressing at "verification"',
    'they let somebody else in in another tab right after pressing at "verification"',
    'amount as a list',
    'error 0 beside a success',
  ],
  'PA, a package with Loan_Packets': ['the purchase is slow'],
  'PA, a package with Async_ClaveCard': ['they go back at "outside"', 'amount as a text'],
  'PA, a package with Async_Yappy': ['the payment is slow', 'they reload at "outside"'],
  'PA, a free package with freePacket': ['they press twice'],
  'PA, a package on a hybrid line with invoiceChargeSecurity': [
    'they press twice',
    'the code is refused',
    'they go back and forward at "code"',
  ],
  'CO, a package for another line with coreBalance': ['amount as one price'],
  'CO, a bill with Async_Bancolombia': ['they press twice', 'the payment is lost after it was handled'],
  'CO, a bill with Async_Nequi': ['nothing goes wrong', 'they reload at "progress"'],
  'CO, a bill with Async_PSE': ['the order fails', 'they buy something else in another tab at "outside"'],
  'CO, a bill with Async_Daviplata': ['they go back at "code"'],
  'CO, a home bill with creditCard': ['bill with cents', 'debt that changes'],
  'SV, a top-up with Async_Paypal': ['nothing goes wrong'],
  'SV, a bill with Async_bitcoins': ['they reload at "bankForm"'],
  'SV, a package with Async_NorvoMoney': ['they buy something else in another tab at "outside"'],
  'SV, a bill with Async_NorvoMoney_Inv': ['the state is slow'],
  'BO, a package with qrPayment': ['they press twice', 'they reload at "qr"'],
  'BO, a package with norvoMoney': ['the payment is lost before it was handled', 'the payment fails without a word'],
  'BO, a home bill with norvoMoney_Inv': ['empty error beside a success'],
  'PY, a top-up with bancard': ['nothing goes wrong', 'amount without formattedValue'],
  'PY, a package with bancardAsync': ['they press twice'],
  'GT, a package on a plan with invoiceCharge': ['price that changes', 'no labels'],
};

/**
 * Joins each way with each of its happenings into one name, such as "PA, a free package with
 * freePacket: they press twice". A way consists of the country code, the key of an errand and the
 * code of a payment method, so renaming an errand or a method means changing the text above as
 * well. Lookups in the set compare whole strings: a different space or capital letter makes
 * another name, and nothing here checks that a name matches an existing walk. A happening listed
 * twice under one way counts once, and a way with an empty list adds nothing.
 */
export const fixedWalks: ReadonlySet<string> = new Set(
  Object.entries(walks).flatMap(([way, happenings]) => happenings.map((happening) => `${way}: ${happening}`)),
);
