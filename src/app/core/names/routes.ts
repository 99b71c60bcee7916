/** Segments of the app's addresses. Some pages share a segment, and differ by the path before it. */
export const RouteNames = {
  // Segments for sign-in, sign-up and password
  loginMethod: 'ingresar',
  login: 'correo',
  loginEmailPass: 'correo-contraseña',
  phoneLogin: 'telefono',
  passwordlessCaptcha: 'passwordless-captcha',
  reviewEmailPhone: 'review-email-phone',
  phoneVerification: 'verificacion',
  mfaVerification: 'mfa-verificacion',
  emailVerification: 'verificacion',
  createPassword: 'contraseña',
  signup: 'registro',
  confirm_phone_registration: 'phone-registration',
  addDocument: 'asociar',
  deeplinkLogin: 'login',
  deeplinkPhoneLogin: 'phone-login',
  resetPassword: 'reiniciar-contrasena',
  resetPhonePassword: 'reiniciar-teléfono-contrasena',
  biometrics_verification: 'biometrics-verification',

  // Segments for top-level pages and their children
  dashboard: 'mis-servicios',
  addServices: 'agregar-servicios',
  profile: 'perfil',
  changeName: 'nombres',
  viewDocument: 'documento',
  addDocumentPage: 'anadir',
  document_verification_method: 'verificacion',
  document_verification_preperation: 'preparacion',
  document_verification_security_question: 'pregunta',
  editPhone: 'telefono',
  verifyPhone: 'verificar-telefono',
  editEmail: 'correo',
  verifyEmail: 'verificar-correo',
  otherPhoneEmail: 'contacto',
  addOtherPhoneEmail: 'anadir',
  delete_account: 'borrar-usuario',
  users: 'usuarios',
  addGroup: 'add-group',
  details: 'detalles',
  confirmation: 'confirmation',
  seguridad: 'seguridad',
  changePassword: 'cambiar-contrasena',
  globalLogout: 'sesiones',
  biometricSecurity: 'biometric-security',
  notifications: 'notificaciones',
  privacidad: 'privacidad',
  network_quality_details: 'speedtest',

  // Segments for the tabs of an account
  mobileTabs: 'movil',
  homeTabs: 'residencial',
  mobileHomeTab1: 'facturacion',
  mobilePrepaidTab1: 'consumos',
  mobilePrepaidTab2: 'saldos',
  mobileTab2: 'consumos',
  mobileTab3: 'servicios',
  mobileTab4: 'compras',
  homeTab2: 'servicios',
  homeTab3: 'compras',
  homeTab4: 'soporte-tecnico',
  mobileHomeTab5: 'mas',
  /**
   * Purchases page that opens over the tabs on phones. Only the capital letter distinguishes its address from that of
   * the purchases tab.
   */
  modalPopup: 'Compras',

  // Segments for pages below a tab
  favoriteNumber: 'numeros-favoritos',
  invoiceHistory: 'historial-de-facturas',
  addCard: 'agregar-tarjeta',
  dataConsumptionDetail: 'datos',
  msgConsumptionDetail: 'mensajes',
  callConsumptionDetail: 'llamadas',
  summary: 'verificar',
  offers: 'ofertas',
  thirdParty: 'modificar-numero',
  thirdPartyPackage: 'modificar-numero',
  premium: 'premium',
  masterDetail: 'detalles',
  autopackDetail: 'detalles-de-suscripcion',
  choose_subcription: 'choose-suscripcion',
  multiple_account_payment_details: 'pago-multiple',
} as const;

export const SignInPages = {
  methods: '/ingresar',
  userName: '/ingresar/correo',
  password: '/ingresar/correo-contraseña',
  phone: '/ingresar/telefono',
} as const;

/** Addresses that are open to signed-out users. */
export const LoginPagePaths = [...Object.values(SignInPages), '/registro'] as const;

/**
 * Value that replaces the route of a back button if the session's token has expired. Pressing the button then ends the
 * session.
 */
export const EXPRESS_LOGIN_BACK_CLICKED = 'EXPRESS_LOGIN_BACK_CLICKED';

/** Returns the path of an address with readable accents, because the router percent-encodes them. */
export function decodedPath(url: string): string {
  const path = url.split(/[?#]/, 1)[0];
  try {
    return decodeURI(path);
  } catch {
    return path;
  }
}
