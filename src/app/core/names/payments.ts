/** The codes under which the back end lists the payment methods of an order. */
export const PaymentMethodType = {
  Saldo: 'coreBalance',
  CreditCard: 'creditCard',
  LoanPackets: 'Loan_Packets',
  LoanBalance: 'Loan_Balance',
  PSE: 'Async_PSE',
  Nequi: 'Async_Nequi',
  Bancolombia: 'Async_Bancolombia',
  Wompi: 'Async_Wompi',
  InvoiceCharge: 'invoiceCharge',
  FreePacket: 'freePacket',
  InvoiceChargeSecurity: 'invoiceChargeSecurity',
  EmergencyLoan: 'emergencyLoan',
  AsyncNorvoMoney: 'Async_NorvoMoney',
  NorvoMoney: 'norvoMoney',
  Async_NorvoMoney_Inv: 'Async_NorvoMoney_Inv',
  NorvoMoney_Inv: 'norvoMoney_Inv',
  Bancard: 'bancard',
  BancardAsync: 'bancardAsync',
  Async_ClaveCard: 'Async_ClaveCard',
  Async_bitcoins: 'Async_bitcoins',
  Async_Daviplata: 'Async_Daviplata',
  QrPayment: 'qrPayment',
  NorvoQrPos: 'norvoQrPos',
  Async_Yappy: 'Async_Yappy',
  Async_PayPal: 'Async_Paypal',
} as const;
export type PaymentMethodCode = (typeof PaymentMethodType)[keyof typeof PaymentMethodType];

/** The flow that a payment screen belongs to. */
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
