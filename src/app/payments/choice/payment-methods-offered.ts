import { type PaymentMethodCode, PaymentMethodType } from '@core/names/payments';
import { methodMapOf } from '@core/purchases/payment-facts';
import type { OfferedMethod } from '@core/purchases/payment';
import type { OrderDetailsConfig } from '@core/records/orders';

export type Frequency = 'once' | 'recurrent';

/** As far as bills, purchases and enrolments have it in common. */
export interface OfferedMethods {
  actions?: Pick<NonNullable<OrderDetailsConfig['actions']>, 'paymentMethods' | 'purchaseFrecuency'> | null;
  oneClickPayment?: OrderDetailsConfig['oneClickPayment'];
}
type Config = OfferedMethods | null | undefined;

/** Accounts of this bank subscribe elsewhere; they don't pay an order. */
const neverListed: PaymentMethodCode = 'Async_Wompi';
const listed: ReadonlyMap<string, PaymentMethodCode> = new Map(
  Object.values(PaymentMethodType)
    .filter((code) => code !== neverListed)
    .map((code) => [code.toLowerCase(), code]),
);

/** The methods to choose from, in the back end's order. Not all of them pay a purchase that renews itself. */
export function methodsOf(config: Config, renews = false): OfferedMethod[] {
  return Object.entries(methodMapOf(config?.actions?.paymentMethods)).flatMap(([key, option]) => {
    const code = listed.get(key.toLowerCase());
    if (!code || !option?.show || (renews && !option.isRecurrent)) return [];
    return [{ ...option, paymentMethodName: listed.get(option.paymentMethodName?.toLowerCase() ?? '') ?? code }];
  });
}

export function frequenciesOf(config: Config): { code: Frequency; label?: string | null }[] {
  const options = config?.actions?.purchaseFrecuency?.options;
  return (['once', 'recurrent'] as const).flatMap((code) =>
    options?.[code]?.show ? [{ code, label: options[code].label }] : [],
  );
}

/** The last one that is marked. */
export function preselectedFrequency(config: Config): Frequency | undefined {
  const { show, options } = config?.actions?.purchaseFrecuency ?? {};
  if (!show || !options) return undefined;
  return (Object.keys(options) as Frequency[]).findLast((code) => options[code]?.value);
}
