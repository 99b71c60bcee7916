import { listOf } from '@core/format/values';
import { type CountryCode, countryRules } from '@core/names/countries';
import type { HomeProduct, InstalledDevice, ProductOffering } from '@core/records/consumption';
import type { BackendValue } from '@core/records/backend';

const icons = {
  tv: 'assets/imgs/tv.png',
  internet: 'assets/imgs/internet.svg',
  telephony: 'assets/imgs/telephonia.svg',
  bundle: 'assets/imgs/bundle.png',
};

const iconOfClass = new Map([
  ['tv', icons.tv],
  ['televisión', icons.tv],
  ['internet', icons.internet],
  ['telefonia', icons.telephony],
  ['voz', icons.telephony],
  ['combo', icons.bundle],
  ['bundle', icons.bundle],
]);

const iconOfName: [pattern: RegExp, icon: string][] = [
  [/^(Televisión|TV)/, icons.tv],
  [/^(Internet|INTERNET)/, icons.internet],
  [/^(Telefonía|TEL|Voz)/, icons.telephony],
];

/** Chooses the icon by the product's class or, if it has none, by the beginning of its name. */
export function productIcon({ productName }: HomeProduct): string | undefined {
  if (productName?.class) return iconOfClass.get(productName.class);
  return iconOfName.find(([pattern]) => pattern.test(productName?.formattedValue ?? ''))?.[1];
}

export function hasOfferings({ offeringList }: HomeProduct): boolean {
  return listOf(offeringList).length > 0;
}

/**
 * Tells whether a home account's product can be unfolded. In countries with a single back end, only products that list
 * their services, such as an internet connection, can. In all others every product can, because its details may also
 * contain buttons.
 */
export function canOpen(product: HomeProduct, country: CountryCode): boolean {
  return !countryRules[country].unified || hasOfferings(product);
}

const deviceFields = [
  'modelName',
  'manufacturer',
  'modelId',
  'serialNumber',
  'extendedUniqueIdentifier',
  'typeDevice',
  'status',
] as const satisfies (keyof InstalledDevice)[];

/**
 * Returns the details of a product's service, such as an internet connection, in groups. The first group describes the
 * service itself. The country decides what follows about the installed devices: a group for each device, a single group
 * with one model and one identifier, both, or none.
 */
export function offeringGroups(offering: ProductOffering, country: CountryCode): BackendValue<string>[][] {
  const { offeringName, subscriptionNumber, serviceAddress, status } = offering;
  const devices = listOf(offering.devicesList);
  const shownFacts = countryRules[country].homes.devices;
  const described = shownFacts.includes('description')
    ? devices.map((device) => shownOf(deviceFields.map((field) => device[field])))
    : [];
  // If the page shows a single model and a single identifier, they come from two installed devices. In Nicaragua, they
  // are the first device's model and the second one's identifier. Elsewhere, they come from the second and third device.
  const first = country === 'NI' ? 0 : 1;
  const named = shownFacts.includes('name')
    ? [devices[first]?.modelName, devices[first + 1]?.extendedUniqueIdentifier].filter((value) => value != null)
    : [];
  return [shownOf([offeringName, subscriptionNumber, serviceAddress, status]), ...described, named].filter(
    (group) => group.length,
  );
}

const shownOf = (values: (BackendValue<string> | null | undefined)[]) =>
  values.filter((value) => value != null).filter(({ show }) => show);
