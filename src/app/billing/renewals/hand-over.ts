import type { RenewalActions, RenewedPackage } from '@core/records/renewals';
import { HandOver } from '@core/ui/navigator.service';

/** Data for the page of a package that renews itself. */
export const renewedPackageHandOver = new HandOver<{
  readonly autopack: RenewedPackage;
  readonly actions: RenewalActions;
}>();
