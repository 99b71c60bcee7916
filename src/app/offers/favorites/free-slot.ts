import type { FavoriteForm, FavoritePlan } from '@core/records/offers';
import { HandOver } from '@core/ui/navigator.service';

/** Unused slot in a plan for favourite numbers. The customer can add a number to it. */
export interface FreeSlot {
  readonly msisdn: string;
  readonly plan: FavoritePlan;
  readonly form: FavoriteForm;
  /** Route of the page that lists the plans for favourite numbers. */
  readonly previousRoute: string;
}

/** Data for the page on which the customer types a favourite number: the slot that gets it. */
export const freeSlotHandOver = new HandOver<FreeSlot>();
