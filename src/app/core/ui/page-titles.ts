/*
 * Holds the texts for the browser's title and picks one for a payment flow. Most entries are built
 * from a shared prefix plus a few words, while some are plain words without it. The lookup by flow
 * reuses entries of the page table, so a changed text there also changes the title of the flow.
 */
import type { PaymentFlowName } from '../names/payments';

/**
 * Must end with the separator and a space, because `titled` appends the words directly. It also
 * serves as the whole title of a flow that has no entry.
 */
export const PageTitlePrefix = 'Norvo en Línea | ';
const titled = (words: string) => PageTitlePrefix + words;

/** Titles of the browser's tab or window, by page. */
export const PageTitles = {
  favoriteNumber: titled('Numeros Favoritos'),
  loginMethod: titled('Iniciar Sesión'),
  login: titled('Iniciar Sesión'),
  phoneLogin: titled('Iniciar Sesión'),
  phoneLoginVerification: titled('Iniciar Sesión'),
  signup: titled('Registro'),
  addDocument: titled('Registro'),
  dashboard: titled('Mis Servicios'),
  addServices: titled('Agregar Servicios'),
  addServicesVerification: titled('Agregar Servicios'),
  profile: titled('Mi Perfil'),
  users: titled('Usuarios'),
  seguridad: titled('Mi Seguridad'),
  privacidad: 'Privacidad',
  globalLogout: titled('Sesiones'),
  changePassword: titled('Cambiar Contraseña'),
  resetPassword: titled('Reiniciar Contrasena'),
  createPassword: titled('Contraseña'),
  mobilePrepaidTab1: titled('Saldos'),
  mobileHomeTab1: titled('Facturacion'),
  mobileTab2: titled('Consumos'),
  mobileTab3: titled('Servicios'),
  mobileTab4: titled('Compras'),
  homeTab2: titled('Servicios'),
  homeTab3: titled('Compras'),
  homeTab4: titled('Soporte Tecnico'),
  mobileHomeTab5: titled('mas'),
  addCard: titled('Agregar Tarjeta'),
  invoiceHistory: 'Historial de facturas',
  dataConsumptionDetail: titled('Detalle de Consumo'),
  msgConsumptionDetail: titled('Detalle de Mensajes'),
  callConsumptionDetail: titled('Detalle de Llamadas'),
  offers: titled('Ofertas'),
  thirdParty: titled('Afiliaciones a Débito Automático'),
  loanPackage: 'Saldo de recargas',
  pagarFlowTitle: titled('Pago de Factura'),
  buyPackageFlowTitle: titled('Compra de paquete'),
  rechargeFlowTitle: titled('Compra de recarga'),
  trasferSaldoFlowTitle: titled('Transferencia'),
  autoPaymentFlowTitle: titled('Afiliaciones a Débito Automático'),
  notificaciones: titled('Notificaciones'),
  autopackDetail: titled('Detalles de Suscripción'),
  autoPackFlowTitle: titled('Suscripciones activas'),
  network_quality_details: 'Calidad de red móvil',
} as const;

/**
 * Keys are the names of flows, which differ from the keys of `PageTitles`: `factura` leads to
 * `pagarFlowTitle`. `Partial` allows a flow to be left out, so a missing entry causes no type
 * error.
 */
const flowTitles: Partial<Record<PaymentFlowName, string>> = {
  compras: PageTitles.buyPackageFlowTitle,
  recargas: PageTitles.rechargeFlowTitle,
  factura: PageTitles.pagarFlowTitle,
  saldoTransfer: PageTitles.trasferSaldoFlowTitle,
  autopayment: PageTitles.autoPaymentFlowTitle,
  autoPacks: PageTitles.autoPackFlowTitle,
};

export function getPaymentPageTitle(flow: PaymentFlowName): string {
  // For `factura` this gives the prefix followed by "Pago de Factura". A flow without an entry
  // gets the bare prefix, including its trailing separator.
  return flowTitles[flow] ?? PageTitlePrefix;
}
