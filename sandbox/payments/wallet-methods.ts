import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentMethodOption } from '@core/records/orders';
import { countryRules } from '../../src/app/core/names/countries';
import { button, shown } from '../back-ends/values';
import { isMobile } from '../world/lines';
import type { Purchase } from '../world/purchase-types';

export const WALLET = 'Norvo Money';

/**
 * Countries with the operator's wallet. "inside": the customer pays within the app. "outside": the customer first
 * authorises the payment on the wallet's page.
 */
const countries: Partial<Record<CountryCode, 'inside' | 'outside'>> = {
  BO: 'inside',
  GT: 'inside',
  HN: 'outside',
  PY: 'inside',
  SV: 'outside',
};

/**
 * Returns the wallet's entry in the list of payment methods. For bills it contains a form that asks which wallet
 * account pays.
 */
export function walletMethod({ kind, line, customer }: Purchase): [PaymentMethodCode, Partial<PaymentMethodOption>][] {
  const place = countries[line.country];
  if (!place) return [];
  if (kind !== 'invoices') return [[place === 'inside' ? 'norvoMoney' : 'Async_NorvoMoney', {}]];
  const [, maxLength] = countryRules[line.country].phoneLength;
  const own = customer.lines.filter(isMobile).map(({ account }) => account.displayId);
  const payerAccount = {
    show: true,
    label: `Cuenta ${WALLET}`,
    placeholder: 'Número de celular',
    type: 'tel',
    validations: { required: true, minLength: own[0]?.length ?? maxLength, maxLength: own[0]?.length ?? maxLength },
    // A customer with several lines chooses the line whose wallet account pays.
    ...(own.length > 1 && { options: own }),
  };
  const forms = {
    otpForm: { title: shown(`¿Qué cuenta ${WALLET} paga?`) },
    description: shown('Ahí llegará el código, si hace falta.'),
    payerAccount,
  };
  const actions = { cancel: button('Cancelar'), continue: button('Continuar') };
  return [[place === 'inside' ? 'norvoMoney_Inv' : 'Async_NorvoMoney_Inv', { forms, actions }]];
}
