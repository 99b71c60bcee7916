/*
 * Reports to analytics which stored card the user picks and that they try to set up automatic
 * payment. Both methods send one event through the tracking service and return nothing to the
 * page.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { CREDIT_CARDS_JOURNEY } from '@core/analytics/journeys';
import { NeverFails } from '@core/analytics/never-fails';
import { TrackingService } from '@core/analytics/tracking.service';
import type { ChosenCard } from '@core/payment-flow/hand-overs';
import type { StoredCard } from '@core/records/cards';

@Injectable({ providedIn: 'root' })
@NeverFails
export class CardStepReportsService {
  private readonly country = inject(CountryService);
  private readonly tracking = inject(TrackingService);

  storedCardSelected({ expirationMonth, expirationYear, cardBrand }: StoredCard): void {
    this.tracking.segmentTrack('Credit Card Selected', {
      card_expire_date: `${expirationMonth?.value}/${expirationYear?.value}`,
      existing_card: 'yes',
      card_type: cardBrand?.value,
      ...CREDIT_CARDS_JOURNEY,
    });
  }

  /**
   * Reports to analytics that the user sets up automatic payment. In Colombia and Guatemala, only new cards are
   * reported.
   */
  enrollmentAttempted(card: ChosenCard): void {
    // Compares with undefined because `chosenStoredCard` sets `idcard` to an empty string if a
    // stored card has no token. Such a card still counts as stored and is reported only if the
    // country's rules are unified.
    if (card.idcard !== undefined && !this.country.rules.unified) return;
    const fields = this.tracking.autoPaySegmentPropertiesForUnara();
    this.tracking.segmentTrack('Recurring Payment Subscription Attempted', fields);
  }
}
