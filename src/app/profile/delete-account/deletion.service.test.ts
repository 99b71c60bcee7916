import { TestBed } from '@angular/core/testing';
import { IdentityApiService } from '@core/api/identity-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { type Observable, of, throwError } from 'rxjs';
import { expect, test } from 'vitest';
import { DeletionService } from './deletion.service';

const lost = throwError(() => ({ status: 0 }));

test.each<[string, Observable<unknown>, boolean, boolean | 'unknown' | undefined]>([
  ['is lost after the user was deleted', lost, true, true],
  ['is lost while the user still exists', lost, false, 'unknown'],
  ['contains no result after the user was deleted', of({ data: { result: null } }), true, true],
  ['contains no result while the user still exists', of({ data: null }), false, undefined],
  ['is a refusal with a successful status', of({ success: false, message: 'Tienes una deuda.' }), false, 'unknown'],
  ['rejects the confirmation word', of({ data: { result: false } }), false, false],
])('reports the outcome of a deletion whose answer %s', async (_, answer, isGone, result) => {
  const fectchUserDetailsByUDID = async () => (isGone ? Promise.reject({ status: 401 }) : {});
  TestBed.configureTestingModule({
    providers: [
      { provide: KeldaApiService, useValue: { getServerURL: () => '', putData: () => answer } },
      { provide: IdentityApiService, useValue: { fectchUserDetailsByUDID } },
    ],
  });
  const deletion = TestBed.inject(DeletionService).delete('BORRAR');
  expect(
    await deletion.then(
      (end) => end?.result,
      () => 'unknown',
    ),
  ).toBe(result);
});
