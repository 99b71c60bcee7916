import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { address } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { assertDone, hadNoEffect, rejectBareRefusal } from '@core/api/verdict';
import { listOf } from '@core/format/values';
import type { FavoriteForm, FavoriteNumbers, NumberCheck } from '@core/records/offers';
import type { FreeSlot } from './free-slot';

type Step =
  | 'Favorite Viewed'
  | 'Favorites Browse Clicked'
  | `Favorite Add ${'Attempted' | 'Configuration Started' | 'Completed'}`;

/**
 * Outcome of adding a number. `isKnown` is false if the answer doesn't say whether the number was added. `text` is the
 * back end's message, if any.
 */
type Registration = { isKnown: false } | { isKnown: true; text: string };

const registration = '{hostName}/api/v2.0/mobile/favorites/subscribers/{msisdn}/plans/{productId}';

@Injectable({ providedIn: 'root' })
export class FavoriteNumberService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly tracking = inject(TrackingService);

  /** Whether the user can add favourite numbers. Some countries only show them. */
  readonly canRegister = this.country.rules.features.includes('favoriteNumbers');

  getFavoriteNumber(): Promise<FavoriteNumbers | undefined> {
    return this.read('plans', 'favorite_number');
  }

  getFavoriteForm(): Promise<FavoriteForm | undefined> {
    return this.read('favoriteform', 'favorite_number_form');
  }

  /**
   * Adds a number to a plan. Returns undefined if the session has ended meanwhile. Rejects if the number was not added.
   */
  async register({ msisdn, plan }: FreeSlot, favoriteNumber: string): Promise<Registration | undefined> {
    const url = this.urlOf(msisdn) + address`/plans/${String(plan.favoritePlan?.formatValue ?? '')}`;
    const options = { errorEvent: 'Favorite Add Failed', endpointLabel: registration };
    let text = '';
    try {
      const body = { favoriteNumber, favoriteClass: 'EXNET' };
      const answer = await this.api.postData<NumberCheck>(url, body, options);
      if (!answer) return undefined;
      text = answer.data?.result?.message ?? '';
      assertDone(answer, text);
    } catch (failure) {
      // The number may have been added although the request failed, so look for it in the list of favourites.
      const isAdded = !hadNoEffect(failure) && (await this.isFavorite(favoriteNumber));
      if (isAdded === undefined) return { isKnown: false };
      if (!isAdded) {
        this.api.getSegmentObject(failure, 'Favorite Add failed', registration);
        throw failure;
      }
    }
    this.report('Favorite Add Completed');
    return { isKnown: true, text };
  }

  report(step: Step): void {
    this.tracking.segmentTrack(step, { journey: 'favorites' });
  }

  /** Looks a number up in the list of favourites. Returns undefined if the list can't be loaded. */
  private async isFavorite(number: string): Promise<boolean | undefined> {
    const list = await this.getFavoriteNumber().catch(() => undefined);
    if (!list) return undefined;
    const numbers = listOf(list.data?.favoritePlans).flatMap(({ favoriteNumbers }) => listOf(favoriteNumbers));
    return numbers.some(({ value, formatValue }) =>
      [value, formatValue].some((text) => this.country.getNumberList(String(text ?? '')) === number),
    );
  }

  private read<T extends object>(what: string, errorEvent: string): Promise<T | undefined> {
    const url = `${this.urlOf(this.accounts.selectedAccountNumber())}/${what}?_format=json`;
    const endpointLabel = `{hostName}/api/v2.0/mobile/favorites/subscribers/{accountNumber}/${what}?_format=json`;
    return rejectBareRefusal(this.api.getData<T>(url, { errorEvent, endpointLabel }));
  }

  private urlOf(msisdn: string): string {
    return this.api.serverOf('favorites') + address`/api/v2.0/mobile/favorites/subscribers/${msisdn}`;
  }
}
