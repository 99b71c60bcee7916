import type { MeasurementConfiguration } from '@core/records/network';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refuse } from '../http/endpoints';

/**
 * Declares the endpoints for the user's consent to measurements of the mobile network, which Colombia's app asks for.
 * Requests can use either of two names for the consent, and two endpoints return whether it was given.
 */
export function networkMeasurementRoutes({ app, outside, world }: BackEnds): void {
  const permission = '/api/v2.0/app/user/permission?_format=json';
  const kinds = ['network_privacy', 'network_measurement'];

  app.get('/api/v2.0/app/configuration/network/privacy?_format=json', ({ customer, origin }) =>
    privacy(world.measuredUsers.has(customer.uuid), origin),
  );

  app.get('/api/v2.0/app/configuration/network/measurement?_format=json', ({ customer, origin }) =>
    measurement(world.measuredUsers.has(customer.uuid), origin),
  );

  // Tells which line the device uses. On Wi-Fi, the answer contains none.
  outside.post('/backend/diagnostics/v1/norvo/diagnostics/subscribers', () => ({
    msisdn: world.mobileNetworkUser && world.customer(world.mobileNetworkUser)?.phone,
  }));

  /**
   * Returns the id of the user who gives or withdraws the consent. Refuses the request if its field `permissionType`
   * contains neither of the two names for the consent.
   */
  const userOf = (call: CustomerCall) => {
    const { permissionType } = call.requireFields('permissionType');
    if (!kinds.includes(String(permissionType))) throw refuse(400, `No permission is called "${permissionType}"`);
    return call.customer.uuid;
  };

  app.post(permission, (call) => {
    world.measuredUsers.add(userOf(call));
    return { data: { success: true } };
  });

  app.delete(permission, (call) => {
    world.measuredUsers.delete(userOf(call));
    return { data: { success: true } };
  });
}

const label = (text: string) => ({ show: true, label: text });

const privacy = (isAccepted: boolean, origin: string): MeasurementConfiguration => ({
  config: {
    title: { show: true, value: 'Calidad de tu red' },
    description: { show: true, value: 'Acepto que se mida la calidad de la red móvil en mi dispositivo.' },
    form: { terms: { value: isAccepted, link: { ...label('Conoce más'), url: `${origin}/backend/pages/medicion` } } },
  },
});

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
