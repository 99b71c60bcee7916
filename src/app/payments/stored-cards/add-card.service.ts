/*
 * Turns a typed card into an encrypted request, sends it to the back end and works out whether the
 * card was stored. A caller gets the key from `key` first and hands it to `add`, which passes it
 * on to the encryption. When the request fails without a clear result, the stored cards are read
 * to settle it. Analytics are told only after an answer exists, and they take just the card type
 * and expiry date from the request body.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { userRecordOf } from '@core/linked-accounts/linked-accounts-analytics';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { CardsApiService } from '@core/api/cards-api.service';
import { hadNoEffect, requireNotRefused } from '@core/api/verdict';
import { getExpiryYear } from '@core/format/cards';
import { listOf } from '@core/format/values';
import { encryptCardData } from '@core/payment/card-encryption';
import type { AddCardAnswer, AddCardRequest } from '@core/records/cards';
import { DataService } from '@core/state/data.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import type { TypedCard } from '../new-card/new-card-form';

/** Stores a new card without paying anything with it. */
@Injectable({ providedIn: 'root' })
export class AddCardService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(CardsApiService);
  private readonly country = inject(CountryService);
  private readonly data = inject(DataService);
  private readonly device = inject(DeviceIdentityService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly segment = inject(SegmentService);
  private readonly tracking = inject(TrackingService);

  /** Loads the public key that encrypts card data. Card data must not be sent without it. */
  async key(): Promise<string | undefined> {
    // The key already held in the purchase state wins. The back end is asked only if that is null
    // or undefined, and a failed request rejects to the caller.
    return this.purchase.publicKey() ?? (await this.api.getPublicKey());
  }

  /** Stores the card. Returns undefined if the request was dropped because the session ended. */
  async add(card: TypedCard, key: string): Promise<AddCardAnswer | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    // This stays outside the `try` because nothing has been sent yet: if building the body fails,
    // there is no stored card to look for.
    const body = await this.bodyOf(card, key);
    let answer: AddCardAnswer | undefined;
    try {
      answer = requireNotRefused(await this.api.addCard(body, type));
    } catch (failure) {
      // If the back end's answer was lost, ask whether the card is stored anyway. Otherwise the user might enter it
      // again and store it twice.
      if (hadNoEffect(failure) || !(await this.isStored(card))) throw failure;
      // The card is stored but its details are unknown. An empty object is still truthy, so the
      // card is reported and the caller sees a success without a card number.
      answer = {};
    }
    if (answer) this.report(body);
    return answer;
  }

  private async bodyOf(card: TypedCard, key: string): Promise<AddCardRequest> {
    // Only the card number and the CVV are encrypted. The other fields go into the body without
    // encryption.
    const { numberCard, cvv } = encryptCardData({ numberCard: card.numberCard, cvv: card.cvv }, key);
    const { documentId, documentType } = card;
    return {
      deviceId: this.device.getDeviceId(),
      accountNumber: this.data.selectedAccount()?.accountNumber ?? undefined,
      creditCardDetails: {
        expirationYear: getExpiryYear(card.expirationYear),
        expirationMonth: card.expirationMonth,
        cvv,
        cardType: card.cardType || undefined,
        creditCardNumber: numberCard,
        ...(this.country.rules.cards.haveDocument && { documentId, documentType }),
      },
      billToAddress: { name: card.name ?? null, street: card.address ?? null },
    };
  }

  /**
   * Needs the card as typed, because the last four digits can't be read from the encrypted number.
   * Months are compared as numbers, so "05" matches "5". If the list can't be loaded, the result
   * is false and `add` throws the first failure again.
   */
  private async isStored({ numberCard, expirationMonth, expirationYear }: TypedCard): Promise<boolean> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const list = await this.api.getAllCardsForUnaraCountry(type).catch(() => undefined);
    return listOf(list?.data?.tokenizedCards).some(
      (stored) =>
        stored.maskedCreditCardNumber?.value?.endsWith(numberCard.slice(-4)) === true &&
        Number(stored.expirationMonth?.formattedValue) === Number(expirationMonth) &&
        getExpiryYear(stored.expirationYear?.formattedValue ?? '') === getExpiryYear(expirationYear),
    );
  }

  private report({ creditCardDetails: { cardType, expirationMonth, expirationYear } }: AddCardRequest): void {
    this.tracking.segmentTrack('Credit Card New Added', {
      card_type: cardType,
      card_expire_date: `${expirationMonth} / ${expirationYear}`,
      journey: 'credit cards',
    });
    const user = this.data.userDetails();
    // Without user details the event above is still tracked, but no user record is set.
    if (!user) return;
    const { countryCode: country } = this.country;
    const place = { country, currency: this.country.getCurrencyCode(false) };
    this.tracking.setIdentifyObject(userRecordOf(user, place, `Kelda-${country}-${this.segment.userAgent}`));
  }
}
