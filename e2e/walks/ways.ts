import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { countryRules } from '../../src/app/core/names/countries';
import { methodsFor } from '../../sandbox/payments/payment-methods';
import type { PurchaseKind } from '../../sandbox/world/purchase-types';
import { World } from '../../sandbox/world/world';
import { type Errand, errands, methodsIn } from './errands';

/** Payment method for a certain purchase in a certain country. */
export interface Way {
  name: string;
  country: CountryCode;
  errand: Errand;
  method: PaymentMethodCode;
  kind: PurchaseKind;
  /** Name of the payment method on the page where it is chosen. */
  label: string;
  /**
   * Whether this is the first country that offers this payment method for this purchase. Only there do the tests
   * provoke every problem.
   */
  isFirstOfItsKind: boolean;
}

const seenKinds = new Set<string>();

/**
 * All combinations of country, purchase and payment method that the sandbox offers. New payment methods are included
 * automatically.
 */
export const ways: readonly Way[] = (Object.keys(countryRules) as CountryCode[]).flatMap((country) => {
  const world = new World(country, '');
  return Object.entries(errands).flatMap(([what, errand]) => {
    const purchase = errand.purchase(world);
    if (!purchase) return [];
    const offered = methodsFor(purchase, world);
    return (errand.methods ?? methodsIn)(offered).map((method): Way => {
      const kind = `${what} with ${method}`;
      const isFirstOfItsKind = !seenKinds.has(kind);
      seenKinds.add(kind);
      return {
        name: `${country}, ${kind}`,
        country,
        errand,
        method,
        kind: purchase.kind,
        label: offered[method]?.label ?? method,
        isFirstOfItsKind,
      };
    });
  });
});

/**
 * Returns how a customer tries to pay for the same thing again: with a stored card if possible, otherwise with another
 * method. Returns the same way if there is no other.
 */
export function otherWayToPay(way: Way): Way {
  const others = ways.filter(
    ({ country, errand, method }) => country === way.country && errand === way.errand && method !== way.method,
  );
  return others.find(({ method }) => method === 'creditCard' || method === 'bancard') ?? others.at(0) ?? way;
}
