import type { MiddlewareHandler } from 'hono';
import type { CountryCode } from '@core/names/countries';
import { factsOf } from '../countries';
import { answerForms, ofPrice, type AnswerForm, type Json } from '../world/answer-forms';
import type { World } from '../world/world';

/** Paths of requests about money. */
const money = /\/(billing|payment|recurringpayment|upselling|balancemanagement|otp|addons|paquenorvos)\//;

/** Rewrites answers about money into the form that `World.answerForm` names. */
export function inAnswerForm(world: World): MiddlewareHandler {
  return async (context, next) => {
    const form: AnswerForm | undefined = world.answerForm && answerForms[world.answerForm];
    const asked = new URL(context.req.url);
    if (!form || !money.test(asked.pathname)) return next();
    form.before?.(world);
    if (form.takesBack) context.req.raw = await takenBack(context.req.raw, world.country, form.takesBack === 'amounts');
    await next();
    const { res } = context;
    if (!res.ok || (form.on && !form.on.test(`${context.req.method} ${asked.pathname}`))) return;
    form.after?.(world);
    if (!res.headers.get('content-type')?.includes('application/json')) return;
    const { record, answer = (given: Json) => given } = form;
    const given = (await res.json()) as Json;
    const formed = record ? (everyRecord(given, (one) => record(one, world.country)) as Json) : given;
    context.res = undefined;
    context.res = new Response(JSON.stringify(answer(formed, asked, world)), res);
  };
}

function everyRecord(value: unknown, form: (record: Json) => Json): unknown {
  if (Array.isArray(value)) return value.map((one) => everyRecord(one, form));
  if (typeof value !== 'object' || value === null) return value;
  return form(Object.fromEntries(Object.entries(value).map(([name, part]) => [name, everyRecord(part, form)])));
}

function numberOf(sent: unknown, country: CountryCode): unknown {
  const amount = ofPrice(sent);
  if (typeof amount !== 'string') return amount;
  const plain = factsOf(country).money.decimals
    ? amount.replaceAll(',', '')
    : amount.replace(/\.(?=\d{3}(\D|$))/g, '').replace(',', '.');
  return Number(plain) ? String(Number(plain)) : amount;
}

const sentAmounts = ['amount', 'dueamount', 'paymentAmount'];

/**
 * Converts the amounts that the app sends back in a rewritten form into the plain numbers that the endpoints expect.
 */
async function takenBack(request: Request, country: CountryCode, hasCurrency: boolean): Promise<Request> {
  const url = new URL(request.url);
  for (const name of sentAmounts) {
    const sent = url.searchParams.get(name);
    if (sent) url.searchParams.set(name, String(numberOf(sent, country)));
  }
  const { currencyId } = factsOf(country).money;
  const plain = (record: Json): Json => {
    const known = sentAmounts.filter((name) => record[name]);
    const amounts = Object.fromEntries(known.map((name) => [name, numberOf(record[name], country)]));
    const isUnnamed = !hasCurrency && record['paymentAmount'] !== undefined && !record['paymentCurrencyId'];
    return { ...record, ...amounts, ...(isUnnamed ? { paymentCurrencyId: currencyId } : {}) };
  };
  const text = await request.clone().text();
  const body = text && JSON.stringify(everyRecord(JSON.parse(text), plain));
  return new Request(url, { method: request.method, headers: request.headers, ...(body && { body }) });
}
