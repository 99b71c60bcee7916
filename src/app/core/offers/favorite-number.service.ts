/*
 * Reads the favourite numbers of the current line and the form for them. Both public methods go
 * through `read`, which builds the path and names the error event. They differ on failure: one
 * turns it into an emitted value, the other passes it on to the subscriber.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, of } from 'rxjs';
import { AccountsService } from '../accounts/accounts.service';
import { address } from '../api/address';
import { KeldaApiService } from '../api/kelda-api.service';
import type { FavoriteForm, FavoriteNumbers } from '../records/offers';
import { SETTINGS } from '../settings';

/** The favourite numbers of the selected line. */
@Injectable({ providedIn: 'root' })
export class FavoriteNumberService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly isGuatemala = inject(SETTINGS).countryCode === 'GT';

  /** Never fails: a failure comes as a value, with its `error`. */
  getFavoriteNumber(): Observable<FavoriteNumbers | HttpErrorResponse> {
    return this.read<FavoriteNumbers>('plans', 'favorite_number').pipe(
      catchError((failure: HttpErrorResponse) => of(failure)),
    );
  }

  /**
   * Unlike `getFavoriteNumber`, this adds no `catchError`, so callers must handle a failure
   * themselves.
   */
  getFavoriteForm(): Observable<FavoriteForm> {
    return this.read('favoriteform', 'favorite_number_form');
  }

  private read<T>(what: string, errorEvent: string): Observable<T> {
    // The number is read when the method is called, not on subscription. After a change of line,
    // call the method again instead of reusing the old observable.
    const number = this.accounts.getCurrentAccountNumber();
    const path = address`/api/v2.0/mobile/favorites/subscribers/${number}/${what}?_format=json`;
    return this.api.getData(this.api.getServerURL(this.isGuatemala) + path, {
      errorEvent,
      endpointLabel: `{hostName}/api/v2.0/mobile/favorites/subscribers/{accountNumber}/${what}?_format=json`,
    });
  }
}
