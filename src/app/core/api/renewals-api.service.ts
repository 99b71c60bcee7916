/*
 * Builds the addresses for a line's renewed packages and offer subscriptions, and hands the
 * requests to `KeldaApiService`. The two kinds have separate base paths, and each has one method
 * that lists the entries and one that ends an entry. A package is named by its id in the address,
 * an offer by its id in the body. All four take the line from the account that is selected when
 * they are called.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import type { RemovalAnswer } from '../records/backend';
import type { ActiveSubscription, ActiveSubscriptions, RenewedPackages, SubscriptionEnd } from '../records/renewals';
import { SETTINGS } from '../settings';
import { address } from './address';
import { KeldaApiService } from './kelda-api.service';
import { originalRecord } from './field-types';
import { idToRemove } from './verdict';

const packages = '/api/v2.0/recurringpayment/mobile/packets/subscribers';
const offers = '/api/v2.0/mobile/upselling/subscribers';
const number = '{slelectedAccountNumber}';

/**
 * Loads and cancels the recurring purchases of a line: packages that are renewed automatically, and subscriptions to
 * offers.
 */
@Injectable({ providedIn: 'root' })
export class RenewalsApiService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(SETTINGS).countryCode;

  getRenewedPackages(): Promise<RenewedPackages | undefined> {
    return this.api.getData(`${this.api.appServer}${packages}/${this.line}/enrollments?_format=json`, {
      errorEvent: 'autopacks',
      endpointLabel: `{hostName}${packages}/${number}/enrollments?_format=json`,
    });
  }

  /**
   * Because the method is `async`, the error that `idToRemove` throws for a missing id becomes a
   * rejected promise, and no request is sent.
   */
  async removeRenewal(id: string): Promise<RemovalAnswer | undefined> {
    const url = `${this.api.appServer}${packages}/${this.line}/enrollments` + address`/${idToRemove(id)}?_format=json`;
    return this.api.deleteData(url, {
      body: '',
      errorEvent: 'delete_autopacks',
      endpointLabel: `{hostName}${packages}/${number}/enrollments/{autopackId}?_format=json`,
    });
  }

  getActiveSubscriptions(): Promise<ActiveSubscriptions | undefined> {
    return this.api.getData(`${this.api.appServer}${offers}/${this.line}/activesubscription?_format=json`, {
      errorEvent: 'active-subscriptions',
      endpointLabel: `{hostName}${offers}/${number}/activesubscription?_format=json`,
    });
  }

  async unsubscribe({ offerId, packageUUID }: ActiveSubscription): Promise<SubscriptionEnd | undefined> {
    // With `||`, an empty formatted id falls back to the plain value: '' and '42' give '42'.
    // Outside 'CO' the spread of `false` adds nothing, so the body has no `packageUUID` at all.
    const body = {
      offerId: idToRemove(offerId?.formattedValue || offerId?.value),
      ...(this.country === 'CO' && { packageUUID: packageUUID?.formattedValue ?? originalRecord(packageUUID)?.value }),
    };
    return this.api.deleteData(`${this.api.appServer}${offers}/${this.line}/unsubscribeoffers?_format=json`, {
      body,
      errorEvent: 'delete_subscription',
      endpointLabel: `{hostName}${offers}/${number}/unsubscribeoffers?_format=json`,
    });
  }

  /**
   * A getter, not a field, so that a request after a change of account doesn't go to the previous
   * line.
   */
  private get line(): string {
    return address`${this.accounts.selectedAccountNumber()}`;
  }
}
