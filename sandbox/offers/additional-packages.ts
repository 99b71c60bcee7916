import { randomUUID } from 'node:crypto';
import type {
  InternetPackage,
  InternetPackageGroups,
  InternetPackageList,
  InternetPackagePurchase,
} from '@core/records/offers';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { factsOf, moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { completePurchase } from '../payments/purchases';
import { numericCodes } from '../world/answer-forms';
import type { Offer } from '../world/catalogue';
import type { Customer } from '../world/customers';
import type { Line } from '../world/lines';
import type { Purchase } from '../world/purchase-types';
import type { World } from '../world/world';

interface AdditionalPackage extends Pick<Offer, 'id' | 'name' | 'dollars' | 'days' | 'contents'> {
  group: string;
  /** Unusual answer to a purchase that was charged: a success without a text, or a timeout. */
  answers?: 'without words' | 'never';
}

const internet = (id: string, gigabytes: number, dollars: number, days: number) => {
  const name = `Internet adicional ${gigabytes} GB`;
  return { id, name, dollars, days, contents: [{ name, unit: 'data' as const, total: gigabytes * 1024 }] };
};

const packages: readonly AdditionalPackage[] = [
  { ...internet('A1', 1, 1, 1), group: 'Por un día' },
  { ...internet('A2', 2, 2, 1), group: 'Por un día', answers: 'without words' },
  { ...internet('A3', 3, 2.5, 7), group: 'Por una semana', answers: 'never' },
  { ...internet('A4', 50, 28, 7), group: 'Por una semana' },
];

/**
 * Declares the endpoints for additional packages, which are charged to the line without an order. A request that is
 * sent twice buys twice.
 */
export function additionalPackageRoutes({ cms, world }: BackEnds): void {
  if (world.country === 'GT') {
    cms.get('/api/account/:number/paquenorvos/0/2/0?_format=json', (call): InternetPackageGroups => {
      const line = call.ownMobileLine();
      const groupOf = (nombre: string) => ({
        nombre,
        paquetes: packagesFor(line)
          .filter(({ group }) => group === nombre)
          .map((item) => guatemalan(item, line)),
      });
      return { products: { '1': groupOf('Por un día'), '2': groupOf('Por una semana'), '3': groupOf('Por un mes') } };
    });
    cms.post('/api/account/paquenorvos/compra?_format=json', (call) => {
      const sent = call.requireFields('paqueteId', 'type', 'category', 'paqueteName', 'price');
      const kind = world.answerForm === 'codes as numbers' ? numericCodes : textCodes;
      if (call.body['type'] !== kind.recurrencyType || call.body['category'] !== kind.category)
        throw refuse(400, 'El tipo de paquete no existe.');
      // Read the line's number from the package's id, because the request names the line nowhere else.
      const [id, number] = sent.paqueteId.split('-');
      const line = call.customer.lines.find(({ account }) => account.displayId === number);
      const found = line && packagesFor(line).find((item) => item.id === id);
      if (!found || Number(sent.price) !== price('GT', found.dollars)) throw refuse(400, 'El paquete no existe.');
      return buy(call, line, found, world);
    });
  } else if (world.country === 'CO' || world.country === 'NI') {
    cms.get('/nol/addons/:number?_format=json', (call): InternetPackageList => {
      const line = call.ownMobileLine();
      return { USD: packagesFor(line).map((item) => listed(item, line)) };
    });
    cms.get('/nol/addons/:number/:id?_format=json', (call) => {
      const line = call.ownMobileLine();
      const found = packagesFor(line).find(({ id }) => id === call.path['id']);
      if (!found) throw refuse(400, 'El paquete no existe.');
      return buy(call, line, found, world);
    });
  }
}

/** Returns the additional packages that a line can buy. Postpaid lines, which have no credit limit, can't buy any. */
const packagesFor = (line: Line) => (line.creditLimit ? packages : []);

const validityOf = ({ days }: AdditionalPackage) => (days === 1 ? '1 día' : `${days} días`);

const listed = (item: AdditionalPackage, { country }: Line): InternetPackage => {
  const { sign, currencyId } = factsOf(country).money;
  return {
    packageId: item.id,
    name: item.name,
    vigency: validityOf(item),
    cost: moneyText(country, price(country, item.dollars)).slice(sign.length),
    currency: currencyId,
  };
};

const textCodes = { recurrencyType: 'unico', category: 'internet' };

const guatemalan = (item: AdditionalPackage, { account }: Line): InternetPackage => ({
  packageId: `${item.id}-${account.displayId}`,
  name: item.name,
  description: `${item.name} para navegar`,
  validity: validityOf(item),
  recurrentFee: price('GT', item.dollars),
  ...textCodes,
  price: price('GT', item.dollars),
  currency: 'GTQ',
  cost: price('GT', item.dollars),
});

/**
 * Describes the purchase of an additional package, but doesn't make it. Undefined if the line isn't offered the
 * package.
 */
export function additionalPurchase(customer: Customer, line: Line, wanted: string): Purchase | undefined {
  const item = packagesFor(line).find(({ id }) => id === wanted);
  if (!item) return undefined;
  const offer: Offer = { ...item, description: item.name, section: 'internet', category: item.group };
  return { kind: 'addons', customer, line, receiver: line, amount: price(line.country, item.dollars), offer };
}

function buy(
  call: CustomerCall,
  line: Line,
  item: AdditionalPackage,
  world: World,
): InternetPackagePurchase | Response {
  const purchase = additionalPurchase(call.customer, line, item.id);
  // Answer with the status 200 even if the balance is too small, as the real back ends do.
  if (!purchase || !completePurchase(world, purchase, { id: randomUUID(), method: 'coreBalance' })) {
    return { message_type: 'error', status: 0, data: { responseMessage: '' } };
  }
  if (item.answers === 'never') throw refuse(504, '');
  const responseMessage = item.answers ? '' : `Tu paquete "${item.name}" ya está activo.`;
  // Let browsers cache the answer, as some real back ends do. Some countries buy with a GET request, so the app has to
  // prevent that a later purchase is answered from the cache.
  const headers = { 'cache-control': 'max-age=600' };
  return Response.json({ message_type: 'SUCCESS', status: 1, data: { responseMessage } }, { headers });
}
