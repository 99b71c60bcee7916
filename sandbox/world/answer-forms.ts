import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { factsOf, moneyText, price } from '../countries';
import type { Customer } from './customers';
import { cents, growBill, owed } from './lines';
import type { Order, PurchaseKind } from './purchase-types';

export type Json = Record<string, unknown>;

interface Paid {
  kind: PurchaseKind;
  method: PaymentMethodCode;
}

/** The part of the back ends' state that a form reads or changes. */
interface State {
  country: CountryCode;
  customers: readonly Customer[];
  orders: Map<string, Order>;
}

/** One form in which real back ends write what the sandbox says in its own. */
export interface AnswerForm {
  /** The requests whose answers have it, by method and path; else all about money. */
  on?: RegExp;
  /** What is paid in a way that can have it; else all. */
  with?: (payment: Paid) => boolean;
  /** Gives a record of an answer its form, the innermost first. */
  record?: (record: Json, country: CountryCode) => Json;
  /** Gives the whole answer its form. */
  answer?: (answer: Json, asked: URL, state: State) => Json;
  /** Amounts come back from the app as they went there. A currency that they lacked isn't asked for. */
  takesBack?: 'amounts' | 'amounts without currency';
  /** Happens before the answer is made, or after it was. */
  before?: (state: State) => void;
  after?: (state: State) => void;
}

/** Their answers tell how something ended that was ordered, paid or begun. */
const payments =
  /^GET .*(\/status|\/addons\/[^/]+\/)|^(POST|PUT) .*(\/payment\/|\/enrollments|\/paquenorvos\/|(acquiredoffers|rechargeclaim|securetransfer)$)/;
/** A preset amount is a number or a text. */
const amounts = /\/(?!rechargeamounts)[^/]+$/;

const failed = ({ data }: Json): boolean => {
  const { result, stateOrder } = (data ?? {}) as Record<'result' | 'stateOrder', Json | undefined>;
  return result?.['value'] === false || /NON_COMPLETE/.test(String(stateOrder?.['value']));
};

const besideSuccess = (told: Json): AnswerForm => ({
  on: payments,
  answer: (answer) => (failed(answer) ? answer : { ...answer, ...told }),
});

const amountAs = (
  form: (amount: number, country: CountryCode) => Json,
  takesBack: AnswerForm['takesBack'] = 'amounts',
): AnswerForm => ({
  on: amounts,
  record: (field, country) => {
    const amount = amountIn(field, country);
    return amount === undefined ? field : { ...field, ...form(amount, country) };
  },
  takesBack,
});

const limits = ['min', 'max', 'minValue', 'maxValue', 'minPayment', 'maxPayment'];

const ofBills = ({ kind }: Paid): boolean => kind === 'invoices';

export const numberedKind = { recurrencyType: 1, category: 4 };

/** What only the answer to the confirmation tells. */
const untoldElsewhere = ['redirectUrl', 'tokenId', 'url', 'pinless'];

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
    record: (record, country) => {
      const known = limits.filter((name) => record[name] !== undefined && !Number.isNaN(Number(record[name])));
      return { ...record, ...Object.fromEntries(known.map((name) => [name, written(Number(record[name]), country)])) };
    },
  },
  'no labels': {
    record: ({ label, ...record }) =>
      label === undefined || !('formattedValue' in record)
        ? { ...(label !== undefined && { label }), ...record }
        : record,
  },
  'labels in capitals': {
    record: (record) =>
      typeof record['label'] === 'string' ? { ...record, label: record['label'].toLocaleUpperCase('es') } : record,
  },
  /** Guatemala's additional packages name their kind by a number, and want it back as one. */
  'codes as numbers': {
    on: /\/paquenorvos\//,
    with: ({ kind }) => kind === 'addons',
    record: (record) => ('recurrencyType' in record ? { ...record, ...numberedKind } : record),
  },
  /** A code to scan is nothing without it. */
  'no data': {
    on: /^(POST|PUT) .*(?<!\/qr)\/purchaseorders(async)?(\/|$)/,
    with: ({ method }) => !/qr/i.test(method),
    answer: ({ data, ...answer }) =>
      untoldElsewhere.some((name) => name in ((data ?? {}) as Json)) ? { data, ...answer } : answer,
  },
  /** What the bank's page asks for is accepted on the phone instead, a while later. */
  'no redirectUrl': { with: ({ method }) => ['Async_Nequi', 'Async_Bancolombia', 'Async_Yappy'].includes(method) },
  'no retry policy': {
    on: /\/status$/,
    answer: ({ config, ...answer }) => ({ ...answer, config: { ...(config as Json), options: undefined } }),
  },
  /** The last question finds it delivered. */
  'paid before it is delivered': {
    on: /\/status$/,
    answer: (answer, { searchParams: query }) => {
      const data = answer['data'] as { stateOrder?: { value: string } } | undefined;
      const isEarly = Number(query.get('attempt')) < 3 && query.get('force') !== 'true';
      return isEarly && data?.stateOrder?.value === 'FULFILLMENT_COMPLETE'
        ? { ...answer, data: { ...data, stateOrder: { value: 'PAYMENT_COMPLETE' } } }
        : answer;
    },
  },
  'bill with cents': {
    with: ofBills,
    before: ({ customers }) => {
      for (const { bill } of customers.flatMap(({ lines }) => lines))
        if (bill && Number.isInteger(owed(bill)) && owed(bill)) bill.total = cents(bill.total + 0.75);
    },
  },
  /** More is put on a bill whenever its card was read. */
  'debt that changes': {
    with: ofBills,
    on: /^GET .*(\/balance|\/muliple\/details)$/,
    after: ({ customers, country }) => {
      for (const { bill } of customers.flatMap(({ lines }) => lines)) growBill(bill, price(country, 0.5));
    },
  },
  /** The shop still has the former prices. */
  'price that changes': {
    with: (payment) => !ofBills(payment),
    on: /\/availableoffers$/,
    record: (field, country) => {
      const amount = amountIn(field, country);
      if (!amount) return field;
      const former = cents(amount / 2);
      const value = Array.isArray(field['value']) ? [priceOf(former, country)] : former;
      return { ...field, value, formattedValue: moneyText(country, former) };
    },
  },
  /** It tells so; an order whose answer names no amount is for the one that was asked for. */
  'order for another amount': {},
  'order under another id': {
    on: /^PUT .*\/purchaseorders(async)?\//,
    answer: (answer, _, { orders }) => {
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

export function canHave(payment: Paid, name: AnswerFormName): boolean {
  const form: AnswerForm = answerForms[name];
  return form.with?.(payment) ?? true;
}

// Amounts

const priceOf = (amount: number, country: CountryCode) => ({ amount, currencyId: factsOf(country).money.currencyId });
const inDollars = (amount: number, country: CountryCode) => cents(amount / factsOf(country).money.perDollar);

/** "1,025.50", "85.000" */
const written = (amount: number, country: CountryCode): string =>
  moneyText(country, amount).slice(factsOf(country).money.sign.length);

export const ofPrice = (value: unknown): unknown => {
  const [first] = [value].flat() as unknown[];
  return typeof first === 'object' && first !== null ? (first as Json)['amount'] : first;
};

function amountIn({ value, formattedValue }: Json, country: CountryCode): number | undefined {
  const amount = ofPrice(value);
  return typeof amount === 'number' && formattedValue === moneyText(country, amount) ? amount : undefined;
}
