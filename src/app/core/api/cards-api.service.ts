import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import type { AccountType } from '../names/accounts';
import type { AddCardAnswer, AddCardRequest, DeleteCardAnswer, PublicKeyAnswer, StoredCards } from '../records/cards';
import { PurchaseStateService } from '../session/purchase-state.service';
import { userUUID } from '../storage/stored-keys';
import { address } from './address';
import { KeldaApiService, answerOf } from './kelda-api.service';
import { ORDER_TIME_LIMIT } from './paying-request';

const cardsLabel = '/api/v2.0/payment/home/invoices/uuid/{uuid}/cards';

/** The user's stored cards, and the key that protects card data on its way. */
@Injectable({ providedIn: 'root' })
export class CardsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly purchase = inject(PurchaseStateService);

  /** Also kept in PurchaseStateService, for every later card of the session. */
  async getPublicKey(retries = 0): Promise<string | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const path = address`/api/v2.0/payment/${type}/uuid/${userUUID.get() ?? ''}/code?_format=json`;
    const answer = await answerOf(
      this.api.getData<PublicKeyAnswer>(this.api.getServerURL(true) + path, {
        errorEvent: 'public_key',
        endpointLabel: '{hostName}/api/v2.0/payment/{accountType}/uuid/{uuid}/code?_format=json',
        withToken: true,
        timeout: ORDER_TIME_LIMIT,
        retries,
      }),
    );
    if (!answer) return undefined;
    const key = answer.body?.publicKey;
    if (!key) throw new Error('The back end has no key for cards');
    this.purchase.publicKey.set(key);
    return key;
  }

  getAllCardsForUnaraCountry(type: AccountType): Promise<StoredCards | undefined> {
    return answerOf(
      this.api.getData(this.cards(type) + '?_format=json', {
        errorEvent: 'tokenize_cards',
        endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel.slice(1)}/`,
      }),
    );
  }

  addCard(body: AddCardRequest, type: AccountType): Promise<AddCardAnswer | undefined> {
    return answerOf(
      this.api.postData(this.cards(type) + '?_format=json', body, {
        errorEvent: 'add_tokenize_card',
        endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel}?_format=json`,
      }),
    );
  }

  deleteCardForUnaraCountry(cardId: string, type: AccountType): Promise<DeleteCardAnswer | undefined> {
    return answerOf(
      this.api.deleteData(this.cards(type) + address`/${cardId}?_format=json`, {
        errorEvent: 'delete_tokenize_card',
        endpointLabel: `{DRUPAL_SERVER_URL}${cardsLabel}/{cardNumber}?_format=json`,
      }),
    );
  }

  private cards(type: AccountType): string {
    const path = address`/api/v2.0/payment/${type}/invoices/uuid/${userUUID.get() ?? ''}/cards`;
    return this.api.getServerURL(true) + path;
  }
}
