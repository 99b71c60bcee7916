import type { PlanKind } from '../names/accounts';
import { type CountryCode, countryRules } from '../names/countries';

/**
 * Number of each tab ("tab1" to "tab5") by the last word of its route, such as "facturacion". The app's state and
 * analytics use these numbers, which depend on the kind of account.
 */
type TabNumbers = Readonly<Record<string, string>>;

const home: TabNumbers = {
  facturacion: 'tab1',
  servicios: 'tab2',
  compras: 'tab3',
  'soporte-tecnico': 'tab4',
  mas: 'tab5',
};
const mobile: TabNumbers = {
  facturacion: 'tab1',
  consumos: 'tab2',
  saldos: 'tab2',
  servicios: 'tab3',
  compras: 'tab4',
  mas: 'tab5',
};
const prepaid: TabNumbers = { ...mobile, consumos: 'tab1' };
const prepaidFromBalances: TabNumbers = {
  saldos: 'tab1',
  compras: 'tab2',
  consumos: 'tab3',
  servicios: 'tab4',
  mas: 'tab5',
};

/** Converts the name of a tab, such as "compras", into its number, such as "tab4". Returns other words unchanged. */
export function tabNumberName(word: string, kind: PlanKind, country: CountryCode): string {
  const prepaidNumbers = countryRules[country].prepaidStart === 'balances' ? prepaidFromBalances : prepaid;
  const numbers = { home, prepaid: prepaidNumbers, postpaid: mobile, hybrid: mobile }[kind];
  return numbers[word] ?? word;
}
