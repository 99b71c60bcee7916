import { type PaymentMethodCode, paymentMethodCodes } from '@core/names/payments';
import { type MethodGroup, factsOfMethod, methodMapOf } from '@core/payment/payment-facts';
import type { OfferedMethod } from '@core/payment/payment';
import type { OrderDetailsConfig } from '@core/records/orders';

export type Frequency = 'once' | 'recurrent';

/**
 * Part of the back end's answer that lists the payment methods. For a package, it also lists how often the customer can
 * buy it: once, or with automatic renewal.
 */
export interface OfferedMethods {
  actions?: Pick<NonNullable<OrderDetailsConfig['actions']>, 'paymentMethods' | 'purchaseFrecuency'> | null;
  oneClickPayment?: OrderDetailsConfig['oneClickPayment'];
}
type Config = OfferedMethods | null | undefined;

const listed: ReadonlyMap<string, PaymentMethodCode> = new Map(
  paymentMethodCodes
    .filter((code) => factsOfMethod(code).subscribes !== 'only')
    .map((code) => [code.toLowerCase(), code]),
);

/**
 * Names for methods without a label, by group. Banks and wallets aren't listed, because the codes of their methods
 * contain a name.
 */
const groupNames: Partial<Record<MethodGroup, string>> = {
  card: 'Tarjeta de crédito o débito',
  balance: 'Saldo de recargas',
  loan: 'Norvo te presta',
  bill: 'Cargo a factura',
  free: 'Gratis',
  qr: 'Código QR',
};
const nameOf = (method: PaymentMethodCode): string =>
  groupNames[factsOfMethod(method).group] ?? method.replace(/^Async_/, '').replaceAll('_', ' ');

/**
 * Returns the methods to choose from, in the back end's order. If `renews` is true, methods that can't pay a purchase
 * that renews itself are left out.
 */
export function methodsOf(config: Config, renews = false): OfferedMethod[] {
  return Object.entries(methodMapOf(config?.actions?.paymentMethods)).flatMap(([key, option]) => {
    const code = listed.get(key.toLowerCase());
    if (!code || !option?.show || (renews && !option.isRecurrent)) return [];
    const paymentMethodName = listed.get(option.paymentMethodName?.toLowerCase() ?? '') ?? code;
    return [{ ...option, paymentMethodName, label: option.label || nameOf(paymentMethodName) }];
  });
}

export function frequenciesOf(config: Config): { code: Frequency; label?: string | null }[] {
  const options = config?.actions?.purchaseFrecuency?.options;
  return (['once', 'recurrent'] as const).flatMap((code) =>
    options?.[code]?.show ? [{ code, label: options[code].label }] : [],
  );
}

/** Returns the purchase frequency that the back end has preselected. If it has marked several, the last one counts. */
export function preselectedFrequency(config: Config): Frequency | undefined {
  const { show, options } = config?.actions?.purchaseFrecuency ?? {};
  if (!show || !options) return undefined;
  return (Object.keys(options) as Frequency[]).findLast((code) => options[code]?.value);
}
