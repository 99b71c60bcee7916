import type { MiddlewareHandler } from 'hono';
import type { CountryCode } from '@core/names/countries';
import { factsOf } from '../countries';
import { answerForms, unwrapAmount, type AnswerForm, type Json } from '../world/answer-forms';
import type { World } from '../world/world';

/** Matches paths of requests about bills, purchases and payments. `rewriteAnswers` can change only their answers. */
const money = /\/(billing|payment|recurringpayment|upselling|balancemanagement|otp|addons|paquenorvos)\//;

/**
 * Rewrites answers about bills, purchases and payments in the form that `World.answerForm` selects, for example with
 * each amount as a list. Some real back ends send such answers.
 */
export function rewriteAnswers(world: World): MiddlewareHandler {
  return async (context, next) => {
    const form: AnswerForm | undefined = world.answerForm && answerForms[world.answerForm];
    const url = new URL(context.req.url);
    if (!form || !money.test(url.pathname)) return next();
    form.before?.(world);
    if (form.appSendsBack)
      context.req.raw = await withPlainAmounts(context.req.raw, world.country, form.appSendsBack === 'amounts');
    await next();
    const { res } = context;
    if (!res.ok || (form.requests && !form.requests.test(`${context.req.method} ${url.pathname}`))) return;
    form.after?.(world);
    if (!res.headers.get('content-type')?.includes('application/json')) return;
    const { rewriteRecord, rewriteAnswer = (given: Json) => given } = form;
    const given = (await res.json()) as Json;
    const formed = rewriteRecord ? (everyRecord(given, (one) => rewriteRecord(one, world.country)) as Json) : given;
    context.res = undefined;
    context.res = new Response(JSON.stringify(rewriteAnswer(formed, url, world)), res);
  };
}

function everyRecord(value: unknown, form: (record: Json) => Json): unknown {
  if (Array.isArray(value)) return value.map((one) => everyRecord(one, form));
  if (typeof value !== 'object' || value === null) return value;
  return form(Object.fromEntries(Object.entries(value).map(([name, part]) => [name, everyRecord(part, form)])));
}

function numberOf(sent: unknown, country: CountryCode): unknown {
  const amount = unwrapAmount(sent);
  if (typeof amount !== 'string') return amount;
  const plain = factsOf(country).money.decimals
    ? amount.replaceAll(',', '')
    : amount.replace(/\.(?=\d{3}(\D|$))/g, '').replace(',', '.');
  return Number(plain) ? String(Number(plain)) : amount;
}

const sentAmounts = ['amount', 'dueamount', 'paymentAmount'];

/**
 * Replaces the amounts in a request with the plain numbers that the endpoints expect, because the app sends amounts
 * back in the format of the rewritten answers.
 */
async function withPlainAmounts(request: Request, country: CountryCode, hasCurrency: boolean): Promise<Request> {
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
