/*
 * Serves the settings and fixed texts that the app loads from its back end: the general
 * configuration, the template of the sign-in pages, a token for the help chat and the terms for
 * paying by card. Only the chat token depends on a customer, so its handler is the only one here
 * that checks who is calling. The maintenance state is read from the world at each request and can
 * therefore change while the sandbox runs, but the address of the terms is settled when the routes
 * are declared.
 */
import type { AppConfiguration } from '@core/records/app-configuration';
import type { BackEnds } from '../back-ends/back-ends';

export function configurationRoutes({ app, cms, openApp, world }: BackEnds): void {
  // Maintenance is on as soon as `world.maintenance` is defined, so even an empty text would
  // switch it on, with an empty message. The links start with the origin of the request, which
  // keeps them on the host and port that the app used to get here.
  openApp.get('/api/app/configuration?_format=json&timestamp', ({ origin }): AppConfiguration => ({
    maintenance: { enable: world.maintenance !== undefined, message: world.maintenance ?? '' },
    help: {
      enable_zendesk: false,
      help_url: `${origin}/backend/pages/ayuda`,
      help_title: 'Centro de ayuda',
      login_link: `${origin}/backend/pages/ayuda-para-ingresar`,
      login_title: 'Ayuda para ingresar',
    },
    app_review: { enable: false },
    version: { enable: true, minimum: '1.0.0', latest: '1.0.0', android_url: `${origin}/backend/pages/tienda` },
    wc_refresh: { lastUpdate: 1 },
    notification_center: { enable: true },
  }));

  // Each request gets the same object, so nothing may change it. In the template, the user field
  // has the same limits in both forms, 7 to 80 characters, since it accepts either an email
  // address or a phone number. The captcha needs exactly 6 characters, because its minimum and
  // maximum are equal.
  openApp.get('/api/login/configuration', () => loginTemplate);

  // Signs the user in to the help chat, which the app offers if `enable_zendesk` is true.
  app.get('/api/zd/web/widget/chat/uuid/:uuid/token?_format=json&type=smooch', (call) => {
    // Must come before the token is made: the uuid in the path has to be the caller's own, while
    // the token below is made for the customer of the call.
    call.requireOwnUuid();
    // Only the `IdToken` of the renewed set is passed on; the chat gets none of the others.
    return { token: world.tokens.renew(call.customer, call.signIn).IdToken };
  });

  // The number in the path is 4 in Guatemala and 3 elsewhere, so a sandbox declares just one of
  // the two addresses. The answer is a list with a single entry, whose `data` is HTML.
  cms.get(`/api/tc_modal/modal/nojs/1/${world.country === 'GT' ? 4 : 3}?_format=json`, () => [
    { data: '<h2>Términos y condiciones</h2><p>Al pagar con tu tarjeta autorizas el cobro del monto indicado.</p>' },
  ]);
}

/** Texts and validation rules of the sign-in pages. */
const loginTemplate = {
  config: {
    logo: { show: true, imageURL: '' },
    forms: [
      {
        secureLoginForm: {
          user: {
            show: true,
            label: 'Correo electrónico o número de teléfono',
            validations: { required: true, minLength: 7, maxLength: 80 },
          },
          password: { show: true, label: 'Contraseña', validations: { required: true, minLength: 8, maxLength: 60 } },
        },
        magicLinkLoginForm: {
          user: {
            show: true,
            label: 'Correo electrónico o número de teléfono',
            type: 'text',
            validations: { required: true, minLength: 7, maxLength: 80 },
          },
          captcha: {
            show: true,
            label: 'Escribe los caracteres de la imagen',
            type: 'text',
            placeholder: '',
            validations: { required: true, minLength: 6, maxLength: 6 },
          },
        },
      },
    ],
    magicLinkConfirmation: {
      email: {
        title: 'Revisa tu correo',
        label: 'Te enviamos un enlace de ingreso a',
        icon: '',
        description: 'Ábrelo en este dispositivo para ingresar a Kelda.',
      },
      Phone: {
        title: 'Revisa tus mensajes',
        label: 'Te enviamos un enlace de ingreso al',
        icon: '',
        description: 'Ábrelo en este dispositivo para ingresar a Kelda.',
      },
    },
    actions: {
      authMethods: {
        secure: {
          show: true,
          icon: 'assets/imgs/login-bg/icon-hogar-mobile@2x.png',
          description: 'Administra <strong>todos tus servicios</strong> móviles y del hogar',
          label: 'Ingresar con correo o teléfono',
        },
        express: {
          show: true,
          icon: 'assets/imgs/login-bg/icon-mobile@2x.png',
          description: 'Consulta <strong>solo esta línea</strong>, sin contraseña',
          label: 'Ingresar con tu línea móvil',
        },
      },
      secureLogin: {
        label: '¿Cómo quieres ingresar?',
        password: { show: true, label: 'Continuar con contraseña' },
        magicLinkLogin: { show: true, label: 'Recibir un enlace de ingreso' },
      },
      login: { show: true, label: 'Ingresar' },
      forgotPassword: { show: true, label: '¿Olvidaste tu contraseña?' },
      social: {
        description: 'O ingresa con',
        google: { show: true, icon: 'assets/imgs/google.png' },
        facebook: { show: true, icon: 'assets/imgs/facebook.png' },
      },
      registration: { description: '¿Aún no tienes cuenta?', label: 'Regístrate' },
      termsandconditions: { description: 'Al ingresar aceptas los', label: 'Términos y Condiciones', url: '' },
    },
  },
};
