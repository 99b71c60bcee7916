/** Codes of the payment methods, as the back end lists them for an order. */
export const paymentMethodCodes = [
  'creditCard',
  'bancard',
  'bancardAsync',
  'coreBalance',
  'invoiceCharge',
  'invoiceChargeSecurity',
  'freePacket',
  'Loan_Packets',
  'Loan_Balance',
  'emergencyLoan',
  'Async_NorvoMoney',
  'norvoMoney',
  'Async_NorvoMoney_Inv',
  'norvoMoney_Inv',
  'Async_Nequi',
  'Async_Bancolombia',
  'Async_Yappy',
  'Async_Wompi',
  'Async_PSE',
  'Async_ClaveCard',
  'Async_bitcoins',
  'Async_Daviplata',
  'qrPayment',
  'norvoQrPos',
  'Async_Paypal',
] as const;
export type PaymentMethodCode = (typeof paymentMethodCodes)[number];

/** Payment flows: what a payment is for. */
export const PaymentFlow = {
  Compras: 'compras',
  Recargas: 'recargas',
  Factura: 'factura',
  AutoPayment: 'autopayment',
  SaldoTransfer: 'saldoTransfer',
  AutoPacks: 'autoPacks',
  PacketsTopups: 'packetsTopups',
} as const;
export type PaymentFlowName = (typeof PaymentFlow)[keyof typeof PaymentFlow];

export const CheckoutMethod = { oneClickPay: 'one click payment', traditionalPayment: 'payment' } as const;
