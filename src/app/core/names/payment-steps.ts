import { PaymentFlow } from './payments';

export const PaymentFlowPrefixes = {
  pagar: 'pago',
  recharge: 'recarga',
  buyPackage: 'paquete',
  autopayment: 'autopago',
  saldoTransfer: 'transferencia',
  autopack: 'autopack',
} as const;
type Prefix = (typeof PaymentFlowPrefixes)[keyof typeof PaymentFlowPrefixes];

/** Payment flows that have steps. "packetsTopups" has none, because the customer hasn't chosen an offer yet. */
export type SteppedFlow = Exclude<(typeof PaymentFlow)[keyof typeof PaymentFlow], 'packetsTopups'>;

export const prefixOfFlow: Record<SteppedFlow, Prefix> = {
  compras: 'paquete',
  recargas: 'recarga',
  factura: 'pago',
  autopayment: 'autopago',
  saldoTransfer: 'transferencia',
  autoPacks: 'autopack',
};

/** Last part of each step's route. The steps are named like the folders in `payments/` that contain their pages. */
export const PaymentStepSuffixes = {
  choice: 'inicio',
  cardStep: 'tarjeta',
  accountStep: 'suscripcion',
  bankForm: 'informacion-bancaria',
  progress: 'transaccion-proceso',
  qr: 'qr',
  verification: 'verificar',
  invoiceData: 'datos-factura',
  summary: 'confirmacion',
  loans: 'prestamo',
  heLogin: 'he-login',
} as const;
export type PaymentStep = keyof typeof PaymentStepSuffixes;

const purchaseSteps = [
  'loans',
  'choice',
  'qr',
  'cardStep',
  'accountStep',
  'bankForm',
  'progress',
  'verification',
  'invoiceData',
  'summary',
  'heLogin',
] as const satisfies readonly PaymentStep[];

/** Steps of each payment flow. Every tab of an account has a child route for each step. */
export const stepsOfFlow = {
  factura: purchaseSteps.filter((step) => step !== 'loans'),
  recargas: purchaseSteps,
  compras: purchaseSteps,
  autopayment: ['choice', 'cardStep', 'verification', 'summary', 'heLogin'],
  saldoTransfer: ['choice', 'verification', 'summary'],
  autoPacks: ['cardStep', 'verification', 'invoiceData', 'summary'],
} as const satisfies Record<SteppedFlow, readonly PaymentStep[]>;

/** Payment flows that have a step. */
export type FlowWith<Step extends PaymentStep> = {
  [Flow in SteppedFlow]: Step extends (typeof stepsOfFlow)[Flow][number] ? Flow : never;
}[SteppedFlow];

export function hasStep<Step extends PaymentStep>(flow: SteppedFlow, step: Step): flow is FlowWith<Step> {
  return stepsOfFlow[flow].some((one) => one === step);
}

/** Returns the route of a payment step, such as "pago-tarjeta". */
export function paymentStepRoute<Step extends PaymentStep>(flow: FlowWith<Step>, step: Step): string {
  return `${prefixOfFlow[flow]}-${PaymentStepSuffixes[step]}`;
}
