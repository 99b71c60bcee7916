import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { countryRules } from '../../src/app/core/names/countries';
import { methodsFor } from '../../sandbox/payments/payment-methods';
import type { PurchaseKind } from '../../sandbox/world/purchase-types';
import { World } from '../../sandbox/world/world';
import { type Errand, errands, methodsIn } from './errands';

/** One way to pay for one thing in one country. */
export interface Way {
  name: string;
  country: CountryCode;
  errand: Errand;
  method: PaymentMethodCode;
  kind: PurchaseKind;
  /** As the choice of the method names it. */
  label: string;
  /** No country before it pays for the same thing in the same way: here all goes wrong that can. */
  isFirstOfItsKind: boolean;
}

const known = new Set<string>();

/** Whatever the sandbox offers for each errand: a new method is walked without being named here. */
export const ways: readonly Way[] = (Object.keys(countryRules) as CountryCode[]).flatMap((country) => {
  const world = new World(country, '');
  return Object.entries(errands).flatMap(([what, errand]) => {
    const purchase = errand.purchase(world);
    if (!purchase) return [];
    const offered = methodsFor(purchase, world);
    return (errand.methods ?? methodsIn)(offered).map((method): Way => {
      const kind = `${what} with ${method}`;
      const isFirstOfItsKind = !known.has(kind);
      known.add(kind);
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
