import { type PaymentMethodCode, PaymentMethodType } from '@core/names/payments';
import type { OrderDetailsConfig, PaymentMethodOption } from '@core/records/orders';

export type Frequency = 'once' | 'recurrent';

/** As far as bills, purchases and enrolments have it in common. */
export interface OfferedMethods {
  actions?: Pick<NonNullable<OrderDetailsConfig['actions']>, 'paymentMethods' | 'purchaseFrecuency'>;
}

/** Accounts of this bank subscribe elsewhere; they don't pay an order. */
const neverListed: PaymentMethodCode = 'Async_Wompi';
const listedKeys: ReadonlySet<string> = new Set(
  Object.values(PaymentMethodType)
    .filter((code) => code !== neverListed)
    .map((code) => code.toLowerCase()),
);

/** The methods to choose from, in the back end's order. Not all of them pay a purchase that renews itself. */
export function methodsOf(config: OfferedMethods | undefined, renews = false): PaymentMethodOption[] {
  const methods = config?.actions?.paymentMethods;
  return Object.entries((Array.isArray(methods) && methods[0]) || {}).flatMap(([key, option]) =>
    option?.show && listedKeys.has(key.toLowerCase()) && (!renews || option.isRecurrent) ? [option] : [],
  );
}

/** What the back end says in place of any method. */
export function noticeOf(config: OfferedMethods | undefined): string | undefined {
  const notice = config?.actions?.paymentMethods;
  return notice && !Array.isArray(notice) && notice.show ? notice.label || notice.value : undefined;
}

export function frequenciesOf(config: OfferedMethods | undefined): { code: Frequency; label?: string }[] {
  const options = config?.actions?.purchaseFrecuency?.options;
  return (['once', 'recurrent'] as const).flatMap((code) =>
    options?.[code]?.show ? [{ code, label: options[code].label }] : [],
  );
}

/** The last one that is marked. */
export function preselectedFrequency(config: OfferedMethods | undefined): Frequency | undefined {
  const { show, options = {} } = config?.actions?.purchaseFrecuency ?? {};
  if (!show) return undefined;
  return (Object.keys(options) as Frequency[]).findLast((code) => options[code]?.value);
}
