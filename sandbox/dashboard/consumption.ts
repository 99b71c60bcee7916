/*
 * Answers the dashboard's requests about a customer's line: balance, loans, plan, data, minutes,
 * messages and home products. Each route takes the line from the call and builds the answer from
 * its current state, mostly in a function of its own, so a changed line shows up in the next
 * answer. `data` holds the values and `config` the titles and buttons around them. The answers
 * about remaining data, minutes and messages share `packagesOf`, which drops expired packages, and
 * `measure`, which turns an amount into a text with its unit.
 */
import type { CountryCode } from '@core/names/countries';
import type { BackendAction } from '@core/records/backend';
import type {
  CoreBalances,
  DataBuckets,
  HomeProducts,
  HomeWifi,
  InternetUsage,
  LendingBalance,
  Measure,
  MobilePlan,
  NoData,
  UsageBalance,
  UsageBalances,
} from '@core/records/consumption';
import type { BackEnds } from '../back-ends/back-ends';
import { button, dateText, shown } from '../back-ends/values';
import { remoteItems } from '../content/remote-components';
import { decimalText, moneyText } from '../countries';
import { roundToCents, planOf, type Line, type Package, type Unit } from '../world/lines';

const subscriber = '/api/v2.0/mobile/upselling/subscribers/:number';

export function consumptionRoutes({ app }: BackEnds): void {
  // The brackets make the parameter optional. Without it, the answer has no `coreBalancePayment`.
  app.get(`${subscriber}/balances?_format=json&[coreBalancePayment=true]`, (call) => {
    const line = call.ownMobileLine();
    return coreBalances(line, call.query['coreBalancePayment'] === 'true');
  });
  app.get(`${subscriber}/balances/data?_format=json`, (call) => internetUsage(call.ownMobileLine(), call.origin));
  app.get(`${subscriber}/balances/datadetail?_format=json`, (call) => dataBuckets(call.ownMobileLine()));
  app.get(`${subscriber}/balance/voice?_format=json`, (call) => usageBalances(call.ownMobileLine(), 'minutes'));
  app.get(`${subscriber}/balance/sms?_format=json`, (call) => usageBalances(call.ownMobileLine(), 'messages'));

  app.get('/api/v2.0/mobile/lending/subscribers/:number/balance?_format=json', (call) =>
    lendingBalance(call.ownMobileLine()),
  );
  app.get('/api/v2.0/mobile/plans/subscribers/:number/current?_format=json', (call) =>
    mobilePlan(call.ownMobileLine(), call.origin),
  );
  app.get('/api/v2.0/home/:kind/:number/wifi?[anonId]&_format=json', (call): HomeWifi => {
    const { account } = call.ownLine();
    // The same page has a different address by country: `subscribers` for Guatemala,
    // `billingaccounts` elsewhere. The other word is refused, so an app that builds the wrong
    // address gets an error instead of an answer.
    call.requirePathWord('kind', [account.country === 'GT' ? 'subscribers' : 'billingaccounts']);
    return {
      config: {
        title: shown('Wifi 360'),
        description: '<p>Cuidamos la señal de <b>toda tu casa</b>.</p><ul><li>Repetidores</li><li>Soporte</li></ul>',
        actions: { iframe: { show: true, label: 'VER MI WIFI', url: `${call.origin}/backend/pages/wifi-360` } },
      },
    };
  });

  app.get('/api/v2.0/home/services/:kind/:number/products?_format=json', (call): HomeProducts => {
    const { account, products } = call.ownLine();
    call.requirePathWord('kind', [account.country === 'GT' ? 'subscribers' : 'billingaccounts']);
    // Without products, `noData` comes in addition to the empty list. Otherwise the spread of
    // `false` adds no field. The diagnostic buttons are a record keyed by product id, so two
    // products with the same id would share one button.
    return {
      data: { products, ...(!products.length && { noData: nothing('Aún no tienes productos instalados.') }) },
      config: {
        title: shown('Productos contratados'),
        actions: {
          diagnosticButton: Object.fromEntries(
            products.map(({ productId }) => [
              String(productId?.value),
              link('Diagnosticar fallos', `${call.origin}/backend/pages/diagnostico-de-fallos`),
            ]),
          ),
        },
      },
    };
  });
}

/** Countries in which the app can transfer balance to other lines. */
const transferCountries = ['PA', 'BO', 'CO', 'NI'];

/**
 * Promotional balances are listed separately and aren't added to the main balance. With
 * `forPayment`, the same amount is repeated as `coreBalancePayment`. The heading for other
 * balances is hidden if there are no promotions, and the transfer button is left out entirely
 * outside `transferCountries`.
 */
function coreBalances({ country, balance, promotions }: Line, forPayment: boolean): CoreBalances {
  const amount = { value: balance, formattedValue: moneyText(country, balance), show: true };
  return {
    data: {
      coreBalance: amount,
      ...(forPayment && { coreBalancePayment: amount }),
      BucketsBalanceList: promotions.map((promotion) => ({
        name: shown(promotion.name),
        remainingAmount: { value: promotion.amount, formattedValue: moneyText(country, promotion.amount), show: true },
        endDateTime: { label: 'Vence el', ...shown(dateText(promotion.until)) },
      })),
    },
    config: {
      title: shown('Saldo'),
      update: { label: 'Actualizado', formattedValue: timeText(new Date()), show: true },
      subtitle: { label: 'Saldo principal', show: true },
      details: { label: 'Otros saldos', show: promotions.length > 0 },
      BucketsBalanceList: { title: shown('Saldos promocionales') },
      actions: {
        reload: { show: true, label: 'RECARGAR' },
        ...(transferCountries.includes(country) && { transfer: { show: true, label: 'TRANSFERIR' } }),
      },
    },
  };
}

/**
 * The available credit is the limit minus the debt. It is rounded because subtracting decimal
 * fractions leaves tiny errors: 0.3 - 0.1 gives 0.19999999999999998 in JavaScript, and `amount`
 * sends the plain number along with the text.
 */
function lendingBalance({ country, debt, creditLimit }: Line): LendingBalance {
  const amount = (label: string, value: number) => ({
    label,
    value: [{ amount: value }],
    formattedValue: moneyText(country, value),
    show: true,
  });
  return {
    data: {
      totalDebt: amount('Debes', debt),
      creditAvailable: amount('Crédito disponible', roundToCents(creditLimit - debt)),
    },
    config: {
      title: shown('Préstamos'),
      actions: {
        actions: {
          info: { show: true, label: 'Lo que debes se descuenta de tu próxima recarga.' },
          purchase: button('Pagar'),
          availableLoans: button('Solicitar préstamo'),
        },
      },
    },
  };
}

/**
 * A line without a bill gets only the `hide` marker, with no `config`. A line with a bill must
 * have at least one entry in `bill.earlier`, because the first one is read without a check. The
 * packages are listed here whether or not they have expired, unlike in the answers that use
 * `packagesOf`.
 */
function mobilePlan({ country, account, packages, bill }: Line, origin: string): MobilePlan {
  if (!bill) return { data: { noData: { value: 'hide' } } };
  return {
    data: {
      planName: shown(account.planName ?? ''),
      accountState: shown('Activa', 'Estado'),
      productOfferingList: packages.map(({ name, unlimited, until }) =>
        shown(unlimited ? 'Ilimitado' : `Hasta el ${dateText(until)}`, name),
      ),
      billingCycle: shown('Del 1 a fin de mes', 'Ciclo de facturación'),
      // The monthly charge comes from an earlier invoice, because the current bill also contains purchases.
      monthlyAmount: {
        ...shown(moneyText(country, bill.earlier[0].total), 'Cargo mensual'),
        description: 'Impuestos incluidos',
      },
      lastInvoiceAmount: shown(moneyText(country, bill.total), 'Última factura:'),
    },
    config: {
      title: shown('Mi plan'),
      titleAdditional: { label: 'Cargos', show: true },
      actions: {
        help: { show: true, label: 'Conoce tu factura', url: `${origin}/backend/pages/tu-factura` },
        updatePlanButton: link('CAMBIAR', `${origin}/backend/pages/cambiar-de-plan`),
      },
    },
  };
}

/**
 * Sums up all data packages that are still valid into one remaining, one total and one used
 * amount. The total goes into `summaryReservedAmount`.
 */
function internetUsage(line: Line, origin: string): InternetUsage {
  const title = shown('Consumo de Internet');
  // Built before the check for packages, because the answer for a line without any carries the
  // same buttons, including the one to buy data.
  const actions = {
    // Guatemala shows the details of data usage on a page of the app, other countries on a page of the operator.
    showDetail:
      line.country === 'GT'
        ? { show: true, type: 'button', label: 'Ver detalles' }
        : link('Ver detalles', `${origin}/backend/pages/consumo-de-internet`),
    // For a hybrid line, a remote component shows the details of data usage.
    ...(planOf(line.account) === 'hybrid' && {
      showDetailWebComponent: { ...remoteItems(origin).tips.data, show: true, label: 'Ver detalles', title: 'Tu plan' },
    }),
    purchase: button('Comprar internet'),
  };
  const packages = packagesOf(line, 'data');
  // This return must come before the calculation of `end`: for an empty list, `Math.max` gives
  // -Infinity, which makes an invalid date.
  if (!packages.length) {
    return {
      data: { noData: nothing() },
      config: { title, message: 'No tienes paquetes de internet activos.', actions },
    };
  }
  const total = sum(packages.map((one) => one.total));
  const left = sum(packages.map((one) => one.left));
  // The summary shows the date on which the last package expires, so part of the remaining amount
  // can expire earlier. `dataBuckets` gives the date of each package.
  const end = new Date(Math.max(...packages.map(({ until }) => until.getTime())));
  return {
    data: {
      description: shown(line.account.planName ?? ''),
      summaryRemainingValue: { ...measure(line.country, 'data', left), label: 'disponibles' },
      summaryReservedAmount: { ...measure(line.country, 'data', total), label: 'de' },
      summaryUsedValue: { ...measure(line.country, 'data', usedOf(total, left)), label: 'consumidos' },
      summaryDateValue: { label: 'Vence el', ...shown(dateText(end)) },
    },
    config: { title, actions },
    expirationDate: new Date(Date.now() + 10 * 60_000).toISOString(),
  };
}

/**
 * Lists the packages that `internetUsage` adds up, one entry each and the first to expire at the
 * top. An empty list comes with the marker `hide`, not with the `empty` that `internetUsage`
 * sends.
 */
function dataBuckets(line: Line): DataBuckets {
  const packages = packagesOf(line, 'data');
  return {
    data: {
      bucketsList: packages.map((one) => ({
        tags: { imageName: one.apps ?? [] },
        name: shown(one.name),
        ...amounts(line, one),
        validFor: { label: 'Vence el', ...shown(dateText(one.until)) },
        isActive: { value: true },
      })),
      ...(!packages.length && { noData: { value: 'hide' } }),
    },
    config: {
      title: shown('Detalle de Internet'),
      imagePath: '/assets/tab-view/',
      actions: { purchase: button('Comprar internet') },
    },
  };
}

/**
 * Serves both minutes and messages; `unit` selects the packages, the texts and the field that
 * holds the list. The message about having none is sent even if there are packages, so only
 * `noData` tells that the list is empty.
 */
function usageBalances(line: Line, unit: 'minutes' | 'messages'): UsageBalances {
  const [title, what] = unit === 'minutes' ? ['Llamadas', 'minutos'] : ['Mensajes', 'mensajes'];
  const balances = packagesOf(line, unit).map((one): UsageBalance => ({
    friendlyName: shown(one.name),
    ...amounts(line, one),
    endDateTime: shown(`Vence el ${dateText(one.until)}`),
  }));
  return {
    data: {
      ...(unit === 'minutes' ? { voiceBalance: balances } : { smsBalance: balances }),
      ...(!balances.length && { noData: nothing() }),
    },
    config: {
      title: shown(title),
      message: `No tienes ${what} incluidos.`,
      actions: {
        showDetail: { show: true, type: 'button', label: 'Ver detalles' },
        purchase: button(`Comprar ${what}`),
      },
    },
  };
}

/** Returns the packages that have not expired, the first to expire at the top. */
function packagesOf(line: Line, unit: Unit): Package[] {
  // Read once, so that all packages are compared with the same moment. A package that expires
  // exactly then no longer counts.
  const now = new Date();
  // `filter` returns a new array, so `sort` doesn't change the order of the line's own packages.
  // Sorting `line.packages` directly would do so, and code that picks a package by its place would
  // get another one.
  return line.packages
    .filter((one) => one.unit === unit && one.until > now)
    .sort((one, other) => one.until.getTime() - other.until.getTime());
}

/** Returns the texts for the remaining and the total amount of a package, or "Ilimitado". */
function amounts({ country }: Line, { unit, unlimited = false, left, total }: Package) {
  // An unlimited package still gets a `reservedAmount`, but with `show: false`, and its `left` and
  // `total` are ignored. The default for `unlimited` ensures that the answer contains `false`
  // rather than no value.
  return {
    remainingValue: unlimited ? shown('Ilimitado') : { ...measure(country, unit, left), label: 'disponibles' },
    reservedAmount: unlimited
      ? { formattedValue: 'Ilimitado', show: false }
      : { ...measure(country, unit, total), label: 'de' },
    unlimited: { value: unlimited },
    showBar: { value: true },
  };
}

/**
 * Data amounts are in MB and change to GB from 1024 on: 1023 gives "1023 MB", while 1536 is
 * divided to 1.5 and shown in GB. `value` stays in the original unit, so it must not be read
 * together with the unit in the text.
 */
function measure(country: CountryCode, unit: Unit, amount: number): Measure {
  const text = {
    data: amount >= 1024 ? `${decimalText(country, amount / 1024)} GB` : `${amount} MB`,
    minutes: `${amount} min`,
    messages: `${amount} SMS`,
  };
  return { value: amount, formattedValue: text[unit], show: true };
}

/**
 * Returns the used amount, adjusted so that the rounded texts of the used and the remaining amount add up to the total.
 */
function usedOf(total: number, left: number): number {
  // 102.4 MB are a tenth of a GB, so amounts shown in GB are rounded to one decimal and smaller
  // ones stay as they are.
  const asShown = (amount: number) => (amount >= 1024 ? Math.round(amount / 102.4) * 102.4 : amount);
  // Example: of 5000 MB, 2400 are left. They are shown as 4.9 and 2.3 GB, but the exact difference
  // of 2600 MB would be shown as 2.5. The rounded amounts, 5017.6 and 2355.2, give 2662 MB, shown
  // as 2.6. The result isn't negative as long as `left` doesn't exceed `total`.
  return Math.round(asShown(total) - asShown(left));
}

/**
 * Without an argument, `message` is undefined and therefore missing from the JSON.
 */
const nothing = (message?: string): NoData => ({ value: 'empty', show: true, message });
const link = (label: string, externalUrl: string): BackendAction => ({ show: true, type: 'link', label, externalUrl });
/**
 * The start value 0 makes the sum of an empty list 0; without it, `reduce` would throw.
 */
const sum = (numbers: number[]): number => numbers.reduce((one, other) => one + other, 0);
/**
 * Uses the time zone of the process that runs the sandbox, not that of the line's country.
 */
const timeText = (date: Date): string => date.toLocaleTimeString('es', { hour: '2-digit', minute: '2-digit' });
