import type { CountryCode } from '@core/names/countries';
import type { MiddlewareHandler } from 'hono';
import { factsOf, moneyText } from './countries';
import type { World } from './world';

type Json = Record<string, unknown>;

interface AnswerForm {
  /** The addresses whose answers have it; else all that speak of money. */
  on?: RegExp;
  /** Gives a record of an answer its form, the innermost first. */
  record?: (record: Json, country: CountryCode) => Json;
  /** Gives the whole answer its form. */
  answer?: (answer: Json) => Json;
}

const money = /\/(billing|payment|recurringpayment|upselling|balancemanagement|addons|paquenorvos)\//;
/** What is paid, ordered or asked for there has an end, which the answer tells. */
const payments = /\/(payment|recurringpayment|addons|paquenorvos)\/|\/(acquiredoffers|rechargeclaim|securetransfer)\b/;

/** Money, whichever form it has: with its text and its currency beside it. */
const amountForm = (form: (amount: number, country: CountryCode, field: Json) => Json): AnswerForm => ({
  record: (field, country) => {
    const amount = amountIn(field, country);
    return amount === undefined ? field : { ...field, ...form(amount, country, field) };
  },
});

/**
 * The forms in which real back ends write what the sandbox says in one. A row without a function is one that the world
 * follows: it asks for it by name.
 */
export const answerForms = {
  'error 00 beside a success': {
    on: payments,
    answer: (answer) => ({ ...answer, error: { code: '00', message: 'Aprobado' } }),
  },
  'error 0 beside a success': { on: payments, answer: (answer) => ({ ...answer, error: 0, error_code: '0' }) },
  'empty error beside a success': {
    on: payments,
    answer: (answer) => ({ ...answer, error: { code: '', message: '' } }),
  },
  'amount as a list': amountForm((amount, country) => ({ value: [priceOf(amount, country)] })),
  'amount as one price': amountForm((amount, country) => ({ value: priceOf(amount, country) })),
  'amount as a number': amountForm((value) => ({ value })),
  'amount as a text': amountForm((amount, country) => ({ value: written(country, amount) })),
  'amount only as formattedValue': amountForm(() => ({ value: undefined })),
  'amount without formattedValue': amountForm(() => ({ formattedValue: undefined })),
  'no labels': {
    record: ({ label, ...record }) => ('formattedValue' in record || 'value' in record ? record : { label, ...record }),
  },
} as const satisfies Record<string, AnswerForm>;

export type AnswerFormName = keyof typeof answerForms;

/** Gives the answers of the money paths the form that is switched on, and takes back what it gave. */
export function inAnswerForm(world: World): MiddlewareHandler {
  return async (context, next) => {
    await next();
    const form: AnswerForm | undefined = world.answerForm && answerForms[world.answerForm];
    const { res } = context;
    if (!form || !res.ok || !(form.on ?? money).test(context.req.path)) return;
    if (!res.headers.get('content-type')?.includes('application/json')) return;
    const { record, answer = (given: Json) => given } = form;
    const given = (await res.json()) as Json;
    const formed = answer(record ? (everyRecord(given, (one) => record(one, world.country)) as Json) : given);
    context.res = undefined;
    context.res = new Response(JSON.stringify(formed), res);
  };
}

function everyRecord(value: unknown, form: (record: Json) => Json): unknown {
  if (Array.isArray(value)) return value.map((one) => everyRecord(one, form));
  if (typeof value !== 'object' || value === null) return value;
  return form(Object.fromEntries(Object.entries(value).map(([name, part]) => [name, everyRecord(part, form)])));
}

const priceOf = (amount: number, country: CountryCode) => ({ amount, currencyId: factsOf(country).money.currencyId });

/** "1,025.50", "85.000" */
const written = (country: CountryCode, amount: number): string =>
  moneyText(country, amount).slice(factsOf(country).money.sign.length);

function amountIn({ value, formattedValue }: Json, country: CountryCode): number | undefined {
  const [price] = [value].flat() as unknown[];
  const amount = typeof price === 'object' && price !== null ? (price as Json)['amount'] : price;
  return typeof amount === 'number' && formattedValue === moneyText(country, amount) ? amount : undefined;
}
