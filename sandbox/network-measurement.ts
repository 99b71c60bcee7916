/*
 * Keeps a customer's consents to network measurement and serves the form that asks for them. A
 * consent is a text in `world.permissions`, made of the customer's uuid, a space and the kind of
 * permission. The POST adds such a text, the DELETE removes it, and each GET route looks up one
 * kind to tell whether its terms are accepted.
 */
import type { MeasurementConfiguration } from '@core/records/network';
import type { BackEnds } from './back-ends';

/** Colombia's consent to measure the mobile network: two kinds, each on record by itself. */
export function networkMeasurementRoutes({ app, world }: BackEnds): void {
  // Giving and withdrawing a consent share this address and differ only in the HTTP method.
  const permission = '/api/v2.0/app/user/permission?_format=json';

  app.get('/api/v2.0/app/configuration/network/privacy?_format=json', ({ customer }) => ({
    config: { form: { terms: { value: world.permissions.has(`${customer.uuid} network_measurement`) } } },
  }));

  app.get('/api/v2.0/app/configuration/network/measurement?_format=json', ({ customer, origin }) =>
    measurement(world.permissions.has(`${customer.uuid} network_privacy`), origin),
  );

  app.post(permission, (call) => {
    const { permissionType } = call.fields('permissionType');
    // This text has to be built exactly as in the GET routes, or they don't find the consent.
    world.permissions.add(`${call.customer.uuid} ${permissionType}`);
    return { data: { success: true } };
  });

  app.delete(permission, (call) => {
    const { permissionType } = call.fields('permissionType');
    // The result of the removal isn't looked at, so withdrawing a consent that was never given
    // succeeds too.
    world.permissions.delete(`${call.customer.uuid} ${permissionType}`);
    return { data: { success: true } };
  });
}

const label = (text: string) => ({ show: true, label: text });

/**
 * Only the state of the terms and the link's origin vary between calls. The link is built from the
 * origin of the call, so it isn't tied to a fixed port.
 */
const measurement = (isAccepted: boolean, origin: string): MeasurementConfiguration => ({
  config: {
    title: { show: true, value: 'Calidad de tu red' },
    description: { show: true, value: 'Mide la velocidad de tu conexión y ayúdanos a mejorar la cobertura.' },
    form: {
      terms: {
        value: isAccepted,
        description: 'Acepto que se mida la calidad de la red móvil en mi dispositivo.',
        link: { label: 'Conoce más' },
      },
      speedTest: {
        speedDisclaimer: label('La medición tarda cerca de un minuto.'),
        costDisclaimer: label('Usa datos de tu plan.'),
        resultTitle: label('Resultado de la medición'),
        timeTitle: label('Fecha y hora'),
        link: { ...label('Términos y condiciones'), url: `${origin}/backend/pages/medicion` },
        serverTitle: label('Servidor'),
        uploadTitle: label('Velocidad de subida'),
        downloadTitle: label('Velocidad de descarga'),
        connectionTypeTitle: label('Tipo de conexión'),
        packageLostTitle: label('Paquetes perdidos'),
        latencyTitle: label('Latencia'),
        fluctiationTitle: label('Fluctuación'),
      },
    },
    actions: { speedTest: label('MEDIR VELOCIDAD') },
  },
});
