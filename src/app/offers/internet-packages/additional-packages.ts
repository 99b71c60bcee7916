import { listOf } from '@core/format/values';
import type { CountryCode } from '@core/names/countries';
import type { Outcome } from '@core/payment/payment-facts';
import type {
  InternetPackage,
  InternetPackageGroup,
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

/** What a line can buy. Colombia and Nicaragua send one list, which has no name. */
export function groupsOf(answer: InternetPackageGroups & InternetPackageList, country: CountryCode): PackageGroup[] {
  if (country !== 'GT') return withPackages([{ name: '', packages: offered(answer.USD, country) }]);
  const products = typeof answer.products === 'object' ? answer.products : [];
  const groups = listOf<InternetPackageGroup | null>(Object.values(products ?? {}));
  return withPackages(
    groups.map(({ nombre, paquetes }) => ({ name: nombre ?? '', packages: offered(paquetes, country) })),
  );
}

const withPackages = (groups: PackageGroup[]) => groups.filter(({ packages }) => packages.length);

function offered(packages: InternetPackageList['USD'], country: CountryCode): OfferedPackage[] {
  return listOf(packages).flatMap((item) => {
    const price = priceOf(item, country);
    const isGuatemalan = country === 'GT';
    const text = (isGuatemalan && item.description) || item.name || 'Paquete adicional';
    return price ? [{ item, text, validity: (isGuatemalan ? item.validity : item.vigency) ?? '', price }] : [];
  });
}

/** Nobody buys what has no price, or can't be named to the back end. */
function priceOf({ packageId, cost, recurrentFee }: InternetPackage, country: CountryCode): string | undefined {
  const amount = country === 'GT' ? recurrentFee : cost;
  if (!packageId || amount === null || amount === undefined || amount === '') return undefined;
  if (country !== 'GT') return `$ ${amount}`;
  return Number.isNaN(Number(amount)) ? undefined : `Q ${Number(amount).toFixed(2)}`;
}

/** An answer that tells neither success nor anything else leaves the purchase under way. */
export function endOf({ message_type, status, response, data }: InternetPackagePurchase): {
  outcome: Outcome;
  words?: string;
} {
  const isDone = message_type?.toLowerCase() === 'success' || Number(status) === 1;
  if (isDone) return { outcome: 'success', words: response || data?.responseMessage || undefined };
  return { outcome: message_type || (status ?? undefined) !== undefined ? 'failed' : 'warning' };
}
