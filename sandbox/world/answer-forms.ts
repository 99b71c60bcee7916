import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { factsOf, moneyText, price } from '../countries';
import type { Customer } from './customers';
import { roundToCents, growBill, owed } from './lines';
import type { Order, PurchaseKind } from './purchase-types';

export type Json = Record<string, unknown>;

interface Paid {
  kind: PurchaseKind;
  method: PaymentMethodCode;
}

/** Data of the simulated back ends that the functions below can read and change when they rewrite an answer. */
interface State {
  country: CountryCode;
  customers: readonly Customer[];
  orders: Map<string, Order>;
}

/**
 * Way in which some real back ends write their answers, for example each amount as a list. When a form is switched on,
 * the sandbox writes its answers in the same way.
 */
export interface AnswerForm {
  /**
   * Matches the method and path of the requests whose answers have this form. By default, all requests about bills,
   * purchases and payments match.
   */
  requests?: RegExp;
  /** Tells whether answers about a payment can have this format. By default, answers about every payment can. */
  appliesTo?: (payment: Paid) => boolean;
  /** Rewrites one record of an answer. Called for every record, the innermost first. */
  rewriteRecord?: (record: Json, country: CountryCode) => Json;
  rewriteAnswer?: (answer: Json, url: URL, state: State) => Json;
  /**
   * Set if the app's later requests repeat amounts in the format that these answers had. The sandbox then converts the
   * amounts in requests into plain numbers. With "amounts without currency", it also adds the currency if the app left
   * it out.
   */
  appSendsBack?: 'amounts' | 'amounts without currency';
  /**
   * `before` changes the state of the simulated back ends before they handle a request, `after` changes it after a
   * successful answer.
   */
  before?: (state: State) => void;
  after?: (state: State) => void;
}

/** Requests whose answers contain the outcome of an order, a payment or an enrolment in automatic payment. */
const payments =
  /^GET .*(\/status|\/addons\/[^/]+\/)|^(POST|PUT) .*(\/payment\/|\/enrollments|\/paquenorvos\/|(acquiredoffers|rechargeclaim|securetransfer)$)/;
/**
 * Matches the requests in whose answers the sandbox can change the format of amounts. Preset top-up amounts keep their
 * format, because they are always plain numbers or texts.
 */
const amounts = /\/(?!rechargeamounts)[^/]+$/;

const failed = ({ data }: Json): boolean => {
  const { result, stateOrder } = (data ?? {}) as Record<'result' | 'stateOrder', Json | undefined>;
  return result?.['value'] === false || /NON_COMPLETE/.test(String(stateOrder?.['value']));
};

const besideSuccess = (error: Json): AnswerForm => ({
  requests: payments,
  rewriteAnswer: (answer) => (failed(answer) ? answer : { ...answer, ...error }),
});

const amountAs = (
  form: (amount: number, country: CountryCode) => Json,
  appSendsBack: AnswerForm['appSendsBack'] = 'amounts',
): AnswerForm => ({
  requests: amounts,
  rewriteRecord: (field, country) => {
    const amount = amountIn(field, country);
    return amount === undefined ? field : { ...field, ...form(amount, country) };
  },
  appSendsBack,
});

const limits = ['min', 'max', 'minValue', 'maxValue', 'minPayment', 'maxPayment'];

const ofBills = ({ kind }: Paid): boolean => kind === 'invoices';

export const numericCodes = { recurrencyType: 1, category: 4 };

/**
 * Fields that the app needs to continue a payment, because no other answer contains them. The variation "no data" of
 * `answerForms` leaves `data` in the answer if it contains one of these fields.
 */
const indispensableFields = ['redirectUrl', 'tokenId', 'url', 'pinless'];

export const answerForms = {
  'error 00 beside a success': besideSuccess({ error: { code: '00', message: 'Aprobado' } }),
  'error 0 beside a success': besideSuccess({ error: 0, error_code: '0' }),
  'empty error beside a success': besideSuccess({ error: { code: '', message: '' } }),
  'amount as a list': amountAs((amount, country) => ({ value: [priceOf(amount, country)] })),
  'amount in two currencies': amountAs((amount, country) => ({
    value: [priceOf(amount, country), { amount: inDollars(amount, country), currencyId: 'USD' }],
  })),
  'amount as one price': amountAs((amount, country) => ({ value: priceOf(amount, country) })),
  'amount as a number': amountAs((value) => ({ value }), 'amounts without currency'),
  'amount as a text': amountAs((amount, country) => ({ value: written(amount, country) }), 'amounts without currency'),
  'amount only as formattedValue': amountAs(() => ({ value: undefined }), 'amounts without currency'),
  'amount without formattedValue': amountAs(() => ({ formattedValue: undefined })),
  'limits as texts': {
    rewriteRecord: (record, country) => {
      const known = limits.filter((name) => record[name] !== undefined && !Number.isNaN(Number(record[name])));
      return { ...record, ...Object.fromEntries(known.map((name) => [name, written(Number(record[name]), country)])) };
    },
  },
  'no labels': {
    rewriteRecord: ({ label, ...record }) =>
      label === undefined || !('formattedValue' in record)
        ? { ...(label !== undefined && { label }), ...record }
        : record,
  },
  'labels in capitals': {
    rewriteRecord: (record) =>
      typeof record['label'] === 'string' ? { ...record, label: record['label'].toLocaleUpperCase('es') } : record,
  },
  /** Guatemala's additional packages have numbers for their type and category, and a purchase must send these back. */
  'codes as numbers': {
    requests: /\/paquenorvos\//,
    appliesTo: ({ kind }) => kind === 'addons',
    rewriteRecord: (record) => ('recurrencyType' in record ? { ...record, ...numericCodes } : record),
  },
  /** Answers to payment requests have no `data`, except those for QR payments, where it contains the code. */
  'no data': {
    requests: /^(POST|PUT) .*(?<!\/qr)\/purchaseorders(async)?(\/|$)/,
    appliesTo: ({ method }) => !/qr/i.test(method),
    rewriteAnswer: ({ data, ...answer }) =>
      indispensableFields.some((name) => name in ((data ?? {}) as Json)) ? { data, ...answer } : answer,
  },
  /** The answer lists how a package or top-up can be paid, but doesn't describe it. */
  'details without data': {
    appliesTo: ({ kind }) => kind === 'packets' || kind === 'topups',
    requests: /\/upselling\/.*\/orderdetails$/,
    rewriteAnswer: ({ data: _, ...answer }) => answer,
  },
  /**
   * The answer contains no address of a bank's page: the customer accepts the payment on the phone, and the order is
   * paid a while later.
   */
  'no redirectUrl': { appliesTo: ({ method }) => ['Async_Nequi', 'Async_Bancolombia', 'Async_Yappy'].includes(method) },
  'no retry policy': {
    requests: /\/status$/,
    rewriteAnswer: ({ config, ...answer }) => ({ ...answer, config: { ...(config as Json), options: undefined } }),
  },
  /** The first two status requests report a completed order as paid but not delivered. */
  'paid before it is delivered': {
    requests: /\/status$/,
    rewriteAnswer: (answer, { searchParams: query }) => {
      const data = answer['data'] as { stateOrder?: { value: string } } | undefined;
      const isEarly = Number(query.get('attempt')) < 3 && query.get('force') !== 'true';
      return isEarly && data?.stateOrder?.value === 'FULFILLMENT_COMPLETE'
        ? { ...answer, data: { ...data, stateOrder: { value: 'PAYMENT_COMPLETE' } } }
        : answer;
    },
  },
  'bill with cents': {
    appliesTo: ofBills,
    before: ({ customers }) => {
      for (const { bill } of customers.flatMap(({ lines }) => lines))
        if (bill && Number.isInteger(owed(bill)) && owed(bill)) bill.total = roundToCents(bill.total + 0.75);
    },
  },
  /** Simulates a bill that grows each time the app has loaded its amount. */
  'debt that changes': {
    appliesTo: ofBills,
    requests: /^GET .*(\/balance|\/muliple\/details)$/,
    after: ({ customers, country }) => {
      for (const { bill } of customers.flatMap(({ lines }) => lines)) growBill(bill, price(country, 0.5));
    },
  },
  /** Simulates outdated prices in the list of offers: each is half as high as the price that customers are charged. */
  'price that changes': {
    appliesTo: (payment) => !ofBills(payment),
    requests: /\/availableoffers$/,
    rewriteRecord: (field, country) => {
      const amount = amountIn(field, country);
      if (!amount) return field;
      const former = roundToCents(amount / 2);
      const value = Array.isArray(field['value']) ? [priceOf(former, country)] : former;
      return { ...field, value, formattedValue: moneyText(country, former) };
    },
  },
  /** Simulates an order that costs more than requested. Its answer contains the new amount (see `withOrderAmount`). */
  'order for another amount': {},
  'order under another id': {
    requests: /^PUT .*\/purchaseorders(async)?\//,
    rewriteAnswer: (answer, _, { orders }) => {
      const data = answer['data'] as { purchaseOrderId?: Json } | undefined;
      const order = orders.get(String(data?.purchaseOrderId?.['value']));
      if (!order) return answer;
      const value = `${order.id}-2`;
      orders.set(value, order);
      return {
        ...answer,
        data: { ...data, purchaseOrderId: { ...data?.purchaseOrderId, value, formattedValue: value } },
      };
    },
  },
} as const satisfies Record<string, AnswerForm>;

export type AnswerFormName = keyof typeof answerForms;

export function canHaveAnswerForm(payment: Paid, name: AnswerFormName): boolean {
  const form: AnswerForm = answerForms[name];
  return form.appliesTo?.(payment) ?? true;
}

const priceOf = (amount: number, country: CountryCode) => ({ amount, currencyId: factsOf(country).money.currencyId });
const inDollars = (amount: number, country: CountryCode) => roundToCents(amount / factsOf(country).money.perDollar);

/** Formats an amount without its currency sign: "1,025.50" or "85.000". */
const written = (amount: number, country: CountryCode): string =>
  moneyText(country, amount).slice(factsOf(country).money.sign.length);

export const unwrapAmount = (value: unknown): unknown => {
  const [first] = [value].flat() as unknown[];
  return typeof first === 'object' && first !== null ? (first as Json)['amount'] : first;
};

function amountIn({ value, formattedValue }: Json, country: CountryCode): number | undefined {
  const amount = unwrapAmount(value);
  return typeof amount === 'number' && formattedValue === moneyText(country, amount) ? amount : undefined;
}
