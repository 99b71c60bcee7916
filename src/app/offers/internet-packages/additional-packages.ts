import { isDone } from '@core/api/verdict';
import { moneyOf, moneyText, numberIn } from '@core/format/money';
import { listOf } from '@core/format/values';
import { type CountryCode, countryRules } from '@core/names/countries';
import { type Outcome, outcomeOf } from '@core/payment/payment-facts';
import type {
  InternetPackage,
  InternetPackageGroups,
  InternetPackageList,
  InternetPackagePurchase,
} from '@core/records/offers';

export interface OfferedPackage {
  item: InternetPackage;
  text: string;
  validity: string;
  price: string;
}

export interface PackageGroup {
  name: string;
  packages: OfferedPackage[];
}

/**
 * Returns the packages that a line can buy, in the back end's groups, such as "Por una semana". If the back end sends a
 * list without groups, all packages are in one group without a name.
 */
export function groupsOf(answer: InternetPackageGroups & InternetPackageList, country: CountryCode): PackageGroup[] {
  if (countryRules[country].additionalPackages !== 'groups') {
    return withPackages([{ name: '', packages: offered(answer.USD, country, false) }]);
  }
  return withPackages(
    listOf(answer.products).map(({ nombre, paquetes }) => ({
      name: nombre ?? '',
      packages: offered(paquetes, country, true),
    })),
  );
}

const withPackages = (groups: PackageGroup[]) => groups.filter(({ packages }) => packages.length);

function offered(packages: InternetPackageList['USD'], country: CountryCode, isGrouped: boolean): OfferedPackage[] {
  return listOf(packages).flatMap((item) => {
    const price = priceOf(item, country, isGrouped);
    const text = (isGrouped && item.description) || item.name || 'Paquete adicional';
    return price ? [{ item, text, validity: (isGrouped ? item.validity : item.vigency) ?? '', price }] : [];
  });
}

/** Returns the price as text. Undefined if the package can't be bought, because it has no price or no id. */
function priceOf(item: InternetPackage, country: CountryCode, isGrouped: boolean): string | undefined {
  const { packageId, cost, recurrentFee, currency } = item;
  const money = moneyOf[country];
  const amount = numberIn(isGrouped ? recurrentFee : cost, money);
  if (!packageId || amount === undefined) return undefined;
  // Some back ends send one list of packages, called `USD`. Its prices are in dollars, unless a package names the
  // country's own currency.
  const sign = currency === money.currency ? money.sign : '$';
  return isGrouped ? moneyText(amount, money).replace('\u00a0', ' ') : `${sign} ${cost}`;
}

/**
 * Reads the outcome of a purchase. If the answer doesn't state it, the purchase counts as pending, even if the status
 * is 200: that may only mean that the request arrived. Customers who read "refused" would buy the package again.
 */
export function purchaseOutcomeOf(answer: InternetPackagePurchase): { outcome: Outcome; words?: string } {
  const { status, response, data } = answer;
  const isRefused = !/^(2\d\d)?$/.test(String(status ?? ''));
  const isBought = isDone(answer) ?? (isRefused ? false : undefined);
  return { outcome: outcomeOf(isBought), words: (isBought && (response || data?.responseMessage)) || undefined };
}
