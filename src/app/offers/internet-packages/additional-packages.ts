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

/** What a line can buy. The one list has no name. */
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

/** Nobody buys what has no price, or can't be named to the back end. */
function priceOf(item: InternetPackage, country: CountryCode, isGrouped: boolean): string | undefined {
  const { packageId, cost, recurrentFee, currency } = item;
  const money = moneyOf[country];
  const amount = numberIn(isGrouped ? recurrentFee : cost, money);
  if (!packageId || amount === undefined) return undefined;
  // The list is in dollars, or in the money that it names.
  const sign = currency === money.currency ? money.sign : '$';
  return isGrouped ? moneyText(amount, money).replace('\u00a0', ' ') : `${sign} ${cost}`;
}

/**
 * An answer that tells neither success nor anything else leaves the purchase under way. So does 200, which is said of the
 * request: who reads that it was refused buys it again.
 */
export function endOf(answer: InternetPackagePurchase): { outcome: Outcome; words?: string } {
  const { status, response, data } = answer;
  const isRefused = !/^(2\d\d)?$/.test(String(status ?? ''));
  const isBought = isDone(answer) ?? (isRefused ? false : undefined);
  return { outcome: outcomeOf(isBought), words: (isBought && (response || data?.responseMessage)) || undefined };
}
