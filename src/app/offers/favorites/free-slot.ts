import type { FavoriteForm, FavoritePlan } from '@core/records/offers';
import { HandOver } from '@core/ui/navigator.service';

/** Free slot in a plan for favourite numbers, to which the customer adds a number. */
export interface FreeSlot {
  readonly msisdn: string;
  readonly plan: FavoritePlan;
  readonly form: FavoriteForm;
  /** Route of the page that lists the plans for favourite numbers. */
  readonly previousRoute: string;
}

/** Hand-over of the free slot to the page on which the customer types a favourite number. */
export const freeSlotHandOver = new HandOver<FreeSlot>();
