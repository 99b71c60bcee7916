import type { FavoriteForm, FavoritePlan } from '@core/records/offers';
import { HandOver } from '@core/ui/navigator.service';

/** A free slot of a plan, which is to get a number. */
export interface FreeSlot {
  readonly msisdn: string;
  readonly plan: FavoritePlan;
  readonly form: FavoriteForm;
  /** Where the plans are listed. */
  readonly previousRoute: string;
}

/** To the page on which the number is typed. */
export const freeSlotHandOver = new HandOver<FreeSlot>();
