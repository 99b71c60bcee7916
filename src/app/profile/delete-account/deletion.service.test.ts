/*
 * Checks how `DeletionService.delete` settles when the answer to its request is lost, incomplete
 * or negative. The two API services are replaced by stubs, one giving the answer and the other
 * telling whether the user still exists.
 */
import { TestBed } from '@angular/core/testing';
import { IdentityApiService } from '@core/api/identity-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { expect, test } from 'vitest';
import { DeletionService } from './deletion.service';

/**
 * Status 0 is what Angular's HTTP client reports when no response arrived.
 */
const lost = () => Promise.reject({ status: 0 });

// The last two columns are whether the user is gone and the expected result. For example, `{ data:
// null }` with an existing user becomes `{}`, whose `result` is undefined.
test.each<[string, () => Promise<unknown>, boolean, boolean | 'unknown' | undefined]>([
  ['is lost after the user was deleted', lost, true, true],
  ['is lost while the user still exists', lost, false, 'unknown'],
  ['contains no result after the user was deleted', async () => ({ data: { result: null } }), true, true],
  ['contains no result while the user still exists', async () => ({ data: null }), false, undefined],
  [
    'is a refusal with a successful status',
    async () => ({ success: false, message: 'Tienes una deuda.' }),
    false,
    'unknown',
  ],
  ['rejects the confirmation word', async () => ({ data: { result: false } }), false, false],
])('reports the outcome of a deletion whose answer %s', async (_, answer, isGone, result) => {
  const fectchUserDetailsByUDID = async () => (isGone ? Promise.reject({ status: 401 }) : {});
  TestBed.configureTestingModule({
    providers: [
      { provide: KeldaApiService, useValue: { appServer: '', putData: answer } },
      { provide: IdentityApiService, useValue: { fectchUserDetailsByUDID } },
    ],
  });
  const deletion = TestBed.inject(DeletionService).delete('BORRAR');
  // Maps a rejection to 'unknown', which keeps it distinct from an undefined result.
  expect(
    await deletion.then(
      (end) => end?.result,
      () => 'unknown',
    ),
  ).toBe(result);
});
