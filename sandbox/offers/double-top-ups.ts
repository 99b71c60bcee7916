/*
 * Shows the offer to double a line's next top-up, and activates it. Both routes depend on
 * `doubleTopUp` of the receiving line: while it is "offered", the GET route describes the form and
 * the POST route can change it to "active". From then on the form stays hidden and another
 * activation is refused.
 */
import type { DoubleRecharge, DoubleRechargeActivation } from '@core/records/offers';
import type { BackEnds } from '../back-ends/back-ends';
import { button, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { requireMobileLine } from '../payments/purchases';

/**
 * The GET route hands out this id, and the POST route accepts no other.
 */
const PACKAGE_ID = 'DOBLE-1';

/** Declares the endpoints for the offer to double the next top-up of a line. */
export function doubleTopUpRoutes({ app, world }: BackEnds): void {
  const address = '/api/v2.0/mobile/upselling/subscribers/:number/recharge/double?targetMsisdn&_format=json';

  app.get(address, (call): DoubleRecharge => {
    // The path names one line and `targetMsisdn` the line that gets the offer, so each has its own
    // lookup.
    call.ownLine();
    const { account, doubleTopUp } = requireMobileLine(world, call.query['targetMsisdn']);
    if (doubleTopUp !== 'offered') return { data: {}, config: { form: { doubleRecharge: { showForm: false } } } };
    const text = `La próxima recarga del ${account.displayId} valdrá el doble.`;
    return {
      data: { productId: shown(PACKAGE_ID) },
      config: {
        form: {
          doubleRecharge: {
            showForm: true,
            title: { show: true, label: '¿Activar la recarga doble?' },
            description: { show: true, label: text },
          },
        },
        actions: {
          activate: button('Activar recarga doble'),
          cancel: button('Ahora no'),
          submit: button('Activar'),
        },
      },
    };
  });

  app.post(address, (call): DoubleRechargeActivation => {
    call.ownLine();
    // A wrong id is an error with the status 400, unlike an offer that is used up, which is
    // reported below.
    if (call.requireFields('packageId').packageId !== PACKAGE_ID) throw refuse(400, 'Esta oferta no existe.');
    const receiver = requireMobileLine(world, call.query['targetMsisdn']);
    // Answer with the status 200 even if the double top-up is refused, as the real back ends do.
    if (receiver.doubleTopUp !== 'offered')
      return { data: { success: false, result: shown('La recarga doble ya no está disponible.') } };
    // Changes the line itself, so the next GET request already hides the form.
    receiver.doubleTopUp = 'active';
    return { data: { success: true, result: shown('¡Listo! Tu próxima recarga vale el doble.') } };
  });
}
