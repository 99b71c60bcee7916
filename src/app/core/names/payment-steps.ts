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
  autoPacks: ['cardStep', 'verification', 'summary'],
} as const satisfies Record<SteppedFlow, readonly PaymentStep[]>;
export type StepOf<Flow extends SteppedFlow> = (typeof stepsOfFlow)[Flow][number];

export const hasStep = (flow: SteppedFlow, step: PaymentStep): boolean => stepsOfFlow[flow].some((one) => one === step);

/** Returns the route of a payment step, such as "pago-tarjeta". */
export function paymentStepRoute<Flow extends SteppedFlow>(flow: Flow, step: StepOf<Flow>): string {
  return `${prefixOfFlow[flow]}-${PaymentStepSuffixes[step]}`;
}
