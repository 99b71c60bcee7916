/*
 * Reads, adds and removes stored payment methods, and fetches the key and the forms needed to
 * enter a card. The card calls and both deletions take the account type from their caller. The
 * other methods ask AccountsService at the moment of the call, so switching accounts changes their
 * next request. Answers go straight back to the caller, except that the public key is also written
 * to shared state.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import type { AccountType } from '../names/accounts';
import type { AddCardAnswer, AddCardRequest, DeleteCardAnswer, PublicKeyAnswer, StoredCards } from '../records/cards';
import type { PurchaseOrder } from '../records/orders';
import type { DeleteSubscriptionAnswer, PaymentSubscriptionsResponse } from '../records/subscriptions';
import { PurchaseStateService } from '../state/purchase-state.service';
import { userUUID } from '../storage/stored-keys';
import { address, withQuery } from './address';
import { KeldaApiService } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';
import { idToRemove } from './verdict';

const cardsLabel = '/api/v2.0/payment/home/invoices/uuid/{uuid}/cards';

/** Loads the user's stored cards and payment methods, and the public key that encrypts card data. */
@Injectable({ providedIn: 'root' })
export class CardsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly purchase = inject(PurchaseStateService);

  /** Loads the public key that encrypts card data. PurchaseStateService keeps it for the rest of the session. */
  async getPublicKey(retries = 0): Promise<string | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const path = address`/api/v2.0/payment/${type}/uuid/${userUUID.get() ?? ''}/code?_format=json`;
    const answer = await this.api.getData<PublicKeyAnswer>(this.api.appServer + path, {
      errorEvent: 'public_key',
      endpointLabel: '{hostName}/api/v2.0/payment/{accountType}/uuid/{uuid}/code?_format=json',
      withToken: true,
      timeout: ORDER_TIME_LIMIT,
      retries,
    });
    // The two failures differ for the caller: no answer at all resolves to undefined, while an
    // answer without a key rejects. `retries` is handed to the API service and doesn't repeat the
    // request when the key is missing from an answer.
    if (!answer) return undefined;
    const key = answer.body?.publicKey;
    if (!key) throw new Error('The back end has no key for cards');
    // Runs after both checks, so a failed load leaves a key from an earlier call in place.
    this.purchase.publicKey.set(key);
    return key;
  }

  getAllCardsForUnaraCountry(type: AccountType): Promise<StoredCards | undefined> {
    return this.api.getData(this.cards(type) + '?_format=json', {
      errorEvent: 'tokenize_cards',
      endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel.slice(1)}/`,
    });
  }

  addCard(body: AddCardRequest, type: AccountType): Promise<AddCardAnswer | undefined> {
    return this.api.postData(this.cards(type) + '?_format=json', body, {
      errorEvent: 'add_tokenize_card',
      endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel}?_format=json`,
    });
  }

  /**
   * `async` matters although nothing is awaited: an error thrown while the address is built, for
   * example by `address` for a dot segment, becomes a rejected promise instead of escaping
   * synchronously. The request isn't sent in that case.
   */
  async deleteCardForUnaraCountry(cardId: string, type: AccountType): Promise<DeleteCardAnswer | undefined> {
    return this.api.deleteData(this.cards(type) + address`/${idToRemove(cardId)}?_format=json`, {
      errorEvent: 'delete_tokenize_card',
      endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel}/{cardNumber}?_format=json`,
    });
  }

  /** Loads the form for storing a card without a payment. The answer has the format of an order, but no order id. */
  getNewCardForm({ isSubscription }: { isSubscription: boolean }): Promise<PurchaseOrder | undefined> {
    // A card for a subscription belongs to the selected account, so its number goes into the path.
    // Otherwise the segment is the literal `me`.
    const holder = isSubscription ? this.accounts.selectedAccountNumber() : 'me';
    const path = address`${this.accounts.getSubscriptionType()}/${holder}`;
    return this.newCardForm(this.api.appServer, path, '{accountType}/{subscriptionType}/me');
  }

  /** Loads the data that open the card processor's page, in countries that have one. */
  getProcessorForm(): Promise<PurchaseOrder | undefined> {
    const billingType = this.accountType === 'home' ? 'billingaccounts' : 'subscribers';
    const path = address`${billingType}/${this.accounts.selectedAccountNumber()}`;
    return this.newCardForm(this.api.contentServer, path, '{accountType}/{billingType}/{accountNumber}');
  }

  /** Loads the payment methods that the user has stored for the account's bills. */
  getSubscriptions(): Promise<PaymentSubscriptionsResponse | undefined> {
    const billingType = this.accounts.getCurrentAccountPlanType();
    // The address already has a query, so `withQuery` joins with `&`:
    // `?_format=json&billingType=…`. An undefined billing type is left out.
    const url = withQuery(`${this.subscriptions(this.accountType)}?_format=json`, { billingType });
    return this.api.getData(url, { errorEvent: 'payment subscriptions' });
  }

  /**
   * `async` has the same purpose as in `deleteCardForUnaraCountry`.
   */
  async deleteSubscription(id: string, type: AccountType): Promise<DeleteSubscriptionAnswer | undefined> {
    return this.api.deleteData(this.subscriptions(type) + address`/${idToRemove(id)}?_format=json`, {
      errorEvent: 'delete_subscription',
      endpointLabel:
        '{serverURL}/api/v2.0/payment/{selectedAccountType}/invoices/uuid/{userUUID}/subscriptions/{cardID}?_format=json',
    });
  }

  private get accountType(): AccountType {
    return this.accounts.selectedAccountType() ?? 'home';
  }

  /**
   * `path` must arrive encoded by `address`, because it consists of two segments. Encoding it here
   * would turn `billingaccounts/123` into `billingaccounts%2F123`.
   */
  private newCardForm(base: string, path: string, label: string): Promise<PurchaseOrder | undefined> {
    const url = `${base}/api/v2.0/payment/${this.accountType}/${path}/cards/newcardform?_format=json`;
    const endpointLabel = `{hostName}/api/v2.0/payment/${label}/cards/newcardform?_format=json`;
    return this.api.getData(url, { errorEvent: 'newcardform', endpointLabel, timeout: ORDER_TIME_LIMIT });
  }

  private subscriptions(type: AccountType): string {
    const path = address`/api/v2.0/payment/${type}/invoices/uuid/${userUUID.get() ?? ''}/subscriptions`;
    return this.api.appServer + path;
  }

  /**
   * Stops before the query, so that a deletion can still append the card's id as a segment.
   * Callers add `?_format=json` themselves.
   */
  private cards(type: AccountType): string {
    const path = address`/api/v2.0/payment/${type}/invoices/uuid/${userUUID.get() ?? ''}/cards`;
    return this.api.appServer + path;
  }
}
