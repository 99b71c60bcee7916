import type { CountryCode } from '@core/names/countries';
import type { AddServiceErrorEvent } from '../add-service-error-event';

/** Error codes, by country, after which the user has to link their mobile line instead of the home account. */
const throughLine: Partial<Record<CountryCode, readonly string[]>> = {
  GT: ['SYNC_ACCOUNTS_BY_DOCUMENT:ERR1'],
  BO: ['SYNC_ACCOUNTS_BY_DOCUMENT:ERR1', 'SYNC_ACCOUNTS_BY_DOCUMENT:ERR2'],
};

export function refusalOf(country: CountryCode, code: string): AddServiceErrorEvent {
  if (throughLine[country]?.includes(code)) {
    const message = 'Por tu seguridad, agregue la cuenta a través de tu cuenta móvil.';
    return { alertType: 'info', message, switchToMobile: true };
  }
  const message = 'No hemos podido asociar tus cuentas, verifique la información o vuelva a intentarlo más tarde.';
  return { alertType: 'error', message };
}
