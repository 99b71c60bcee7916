import type { FavoriteForm, FavoritePlan } from '@core/records/offers';
import { HandOver } from '@core/ui/navigator.service';

/** Free slot of a favourites plan, to which a number will be added. */
export interface FreeSlot {
  readonly msisdn: string;
  readonly plan: FavoritePlan;
  readonly form: FavoriteForm;
  /** Route of the page that lists the favourites plans. */
  readonly previousRoute: string;
}

/** Hand-over of the free slot to the page on which the customer types a favourite number. */
export const freeSlotHandOver = new HandOver<FreeSlot>();
