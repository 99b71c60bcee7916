/*
 * Creates orders that are paid with a QR code and draws the code's picture. For packages and
 * top-ups, a POST stores the order and returns rows to check, and a PUT with the invoice data
 * returns the QR answer. Bills come in through `qrBill`, which does both in one step without
 * asking for invoice data. Both ways share `newOrder` and `qrAnswer`, whose picture address
 * contains the order's id and leads back to the SVG route here.
 */
import { createHash, randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PurchaseOrder } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, link, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { invoiceForm, requireInvoiceData } from '../payments/invoice-data';
import { productRows } from '../payments/order-details';
import { linePurchase, ownOrder } from '../payments/orders';
import { methodsFor } from '../payments/payment-methods';
import { withOrderAmount } from '../payments/purchases';
import type { Order, Purchase } from '../world/purchase-types';
import type { World } from '../world/world';

/** Declares the endpoints for orders that are paid by scanning a QR code with any bank's app. */
export function qrRoutes({ app, outside, world }: BackEnds): void {
  const { country } = world;
  const qrOrders = '/api/v2.0/payment/:accountType/:kind{packets|topups}/:holder/:number/qr/purchaseorders';

  app.post(`${qrOrders}?targetMsisdn&_format=json`, (call): PurchaseOrder => {
    // `withOrderAmount` runs first, so the stored order and the rows of the answer show the same
    // amount.
    const order = newOrder(call, withOrderAmount(linePurchase(call, world), world), world);
    const { msisdn, detail, ...rows } = productRows(order.purchase);
    return {
      data: {
        ...rows,
        accountNumber: msisdn,
        description: detail,
        purchaseOrderId: { value: order.id },
        paymentMethod: shown('Código QR', 'Método de pago:'),
      },
      config: {
        forms: { billingDataForm: invoiceForm(country, order.purchase.customer) },
        confirmation: {
          confirmationTitle: { show: true, label: 'Revisa tu compra' },
          invoiceDetails: { show: true, label: 'Datos de tu factura' },
          actions: {
            purchase: button('Generar QR'),
            cancel: button('Cancelar'),
            changeInvoiceDetails: button('Editar'),
            termsOfServices: link('Términos y condiciones'),
          },
        },
      },
    };
  });

  app.put(`${qrOrders}/:order?_format=json`, (call) => {
    // The handler itself leaves the order's state alone. Repeating the request gives the same
    // picture address, since that depends on the origin and the id.
    const order = ownOrder(call, world);
    call.requireFields('purchaseorderId', 'paymentMethodName');
    requireInvoiceData(country, call.within('billingData').body);
    return qrAnswer(order, call.origin);
  });

  // The file name, including ".svg", is just the seed of the picture; no order is looked up.
  outside.get('/backend/processor/qr/:file{.+\\.svg}', ({ path }) => {
    return new Response(picture(path['file']), { headers: { 'content-type': 'image/svg+xml' } });
  });
}

/** Creates an order for a bill. Its answer already contains the QR code. */
export function qrBill(call: CustomerCall, purchase: Purchase, world: World): PurchaseOrder {
  return qrAnswer(newOrder(call, purchase, world), call.origin);
}

/**
 * The match ignores case and position in the name. Without a method the text is "undefined", which
 * doesn't match.
 */
export const isQr = ({ body }: CustomerCall): boolean => /qr/i.test(String(methodIn(body)));

/**
 * `paymentMethodName` wins if the body has both; `paymentMethod` counts when the first is null or
 * missing.
 */
const methodIn = (body: CustomerCall['body']) =>
  (body['paymentMethodName'] ?? body['paymentMethod']) as PaymentMethodCode;

function newOrder(call: CustomerCall, purchase: Purchase, world: World): Order {
  call.requireFields('deviceId', world.country === 'PY' ? 'paymentMethodName' : 'paymentMethod');
  const method = methodIn(call.body);
  // `isQr` is checked again because only the bill route has tested it before; the route for
  // packages and top-ups comes here directly.
  if (!isQr(call) || !methodsFor(purchase, world)[method]) throw refuse(400, `"${method}" can't pay this`);
  const order: Order = { id: randomUUID(), purchase, method, state: 'open' };
  world.orders.set(order.id, order);
  return order;
}

const qrAnswer = ({ id }: Order, origin: string): PurchaseOrder => ({
  data: {
    purchaseorderId: { value: id },
    url: { value: `${origin}/backend/processor/qr/${id}.svg` },
    qr: { show: true, label: 'Escanea este código con la app de tu banco' },
    codeExpiration: { show: true, label: 'El código vence en 24 horas.' },
  },
  config: {
    title: shown('Pago con QR'),
    actions: {
      save: link('Guardar'),
      share: link('Compartir'),
      finish: button('Ya pagué'),
      help: { show: true, label: '¿Cómo pago con QR?', url: `${origin}/backend/pages/pagar-con-qr` },
    },
  },
});

/** Draws a picture that looks like a QR code, but can't be scanned. */
function picture(text: string): string {
  const size = 25;
  const dots = [...Array(size * size).keys()].filter((place) => {
    const [x, y] = [place % size, Math.floor(place / size)];
    // Three squares of 7 × 7, at the top left, top right (x from 18) and bottom left (y from 18),
    // imitate the finder patterns of a real code.
    const isCorner = [
      [0, 0],
      [size - 7, 0],
      [0, size - 7],
    ].find(([left, top]) => x >= left && x < left + 7 && y >= top && y < top + 7);
    // Outside the corners the parity of a hash byte decides, so the same name gives the same
    // picture each time.
    if (!isCorner) return createHash('sha256').update(`${text} ${place}`).digest()[0] % 2;
    // The ring is the distance from the corner's centre: 0, 1 and 3 are dark, 2 is light. Place
    // 52, at x 2 and y 2, has ring 1 and is drawn; place 26, at x 1 and y 1, has ring 2 and stays
    // empty.
    const ring = Math.max(Math.abs(x - isCorner[0] - 3), Math.abs(y - isCorner[1] - 3));
    return ring !== 2;
  });
  const squares = dots.map((place) => `<path d="M${place % size} ${Math.floor(place / size)}h1v1h-1z"/>`).join('');
  // The view starts at -2 and is 29 units wide, which leaves a white margin of two units; at 290
  // pixels, a unit is ten pixels.
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 ${size + 4} ${size + 4}" width="290" height="290">` +
    `<path fill="#fff" d="M-2-2h${size + 4}v${size + 4}h-${size + 4}z"/>${squares}</svg>`
  );
}
