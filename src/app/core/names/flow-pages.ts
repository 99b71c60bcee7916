import { SteppedFlow, paymentStepRoute, stepsOfFlow } from './payment-steps';

const paymentPages = (Object.keys(stepsOfFlow) as SteppedFlow[]).flatMap((flow) =>
  stepsOfFlow[flow].filter((step) => step !== 'heLogin').map((step) => paymentStepRoute(flow, step)),
);

/**
 * Pages in the middle of a flow, such as a payment or a sign-up. If the user reloads one of them in the web build, the
 * page on which the flow began opens instead. The page of a top-up loan is missing on purpose, because links open its
 * address directly.
 */
export const FlowPageNames: readonly string[] = [
  ...paymentPages.filter((page) => page !== 'recarga-prestamo'),
  'verificar',
  'verificacion',
  'contraseña',
  'historial-de-facturas',
  'biometrics-verification',
  'mfa-verificacion',
  'detalles-de-suscripcion',
  'phone-registration',
  'choose-suscripcion',
  'speedtest',
  'pago-multiple',
];

const afterBill = ['pago-informacion-bancaria', 'pago-inicio', 'pago-suscripcion'];
const beforeBillSummary = [
  'pago-verificar',
  'pago-informacion-bancaria',
  'pago-transaccion-proceso',
  'pago-qr',
  'pago-suscripcion',
  'pago-inicio',
];
const mobileBillPages = [
  'pago-tarjeta',
  'pago-suscripcion',
  'pago-informacion-bancaria',
  'pago-transaccion-proceso',
  'pago-qr',
  'pago-verificar',
  'pago-confirmacion',
  'autopago-verificar',
  'autopago-confirmacion',
  'detalles',
  'pago-multiple',
];

/**
 * Pages that the browser's back and forward buttons must not open, because the payment or purchase there has ended. The
 * key is the path of the page that the user leaves, in lower case.
 */
export const BackNavigationRules: Readonly<Record<string, readonly string[]>> = {
  '/residencial/facturacion': [...mobileBillPages, 'pago-datos-factura'],
  '/residencial/servicios': ['premium', 'detalles'],
  '/movil/facturacion': mobileBillPages,
  '/movil/servicios': [
    'autopack-tarjeta',
    'autopack-verificar',
    'autopack-datos-factura',
    'autopack-confirmacion',
    'detalles',
  ],
  '/residencial/facturacion/pago-confirmacion': beforeBillSummary,
  '/movil/facturacion/pago-confirmacion': beforeBillSummary,
  '/movil/compras': [
    'paquete-prestamo',
    'recarga-tarjeta',
    'recarga-suscripcion',
    'recarga-informacion-bancaria',
    'recarga-transaccion-proceso',
    'recarga-verificar',
    'recarga-datos-factura',
    'paquete-suscripcion',
    'paquete-tarjeta',
    'paquete-informacion-bancaria',
    'paquete-transaccion-proceso',
    'paquete-verificar',
    'paquete-datos-factura',
    'premium',
    'detalles',
    'paquete-qr',
  ],
  '/movil/compras/recarga-confirmacion': [
    'recarga-verificar',
    'recarga-inicio',
    'recarga-transaccion-proceso',
    'recarga-qr',
    'recarga-suscripcion',
    'pago-inicio',
  ],
  '/movil/compras/paquete-confirmacion': [
    'paquete-verificar',
    'paquete-inicio',
    'paquete-transaccion-proceso',
    'paquete-qr',
    'paquete-suscripcion',
    'pago-inicio',
  ],
  '/residencial/facturacion/autopago-confirmacion': ['autopago-verificar'],
  '/movil/facturacion/autopago-confirmacion': ['autopago-verificar'],
  '/movil/compras/recarga-transaccion-proceso': [
    'recarga-informacion-bancaria',
    'recarga-inicio',
    'recarga-qr',
    'recarga-suscripcion',
  ],
  '/movil/compras/paquete-transaccion-proceso': [
    'paquete-informacion-bancaria',
    'paquete-inicio',
    'paquete-qr',
    'paquete-suscripcion',
  ],
  '/residencial/facturacion/pago-transaccion-proceso': afterBill,
  '/movil/facturacion/pago-transaccion-proceso': afterBill,
  '/movil/consumos': ['transferencia-confirmacion', 'transferencia-verificar', 'detalles'],
  '/movil/saldos': ['transferencia-confirmacion', 'transferencia-verificar', 'detalles', 'paquete-prestamo'],
  '/movil/saldos/transferencia-confirmacion': ['transferencia-verificar'],
  '/movil/consumos/transferencia-confirmacion': ['transferencia-verificar'],
  '/registro/asociar': ['registro'],
  '/movil/compras/recarga-verificar': ['recarga-transaccion-proceso'],
  '/movil/compras/paquete-verificar': ['paquete-transaccion-proceso'],
  '/movil/compras/recarga-suscripcion': ['recarga-suscripcion'],
  '/movil/compras/paquete-suscripcion': ['paquete-suscripcion'],
  '/movil/facturacion/pago-suscripcion': ['pago-suscripcion'],
  '/movil/saldos/paquete-confirmacion': ['paquete-verificar'],
};
