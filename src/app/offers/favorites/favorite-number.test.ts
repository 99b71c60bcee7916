/*
 * Runs the service against a simulated HTTP back end. The first test checks which server each
 * country's list of favourite numbers comes from. The second plays the back end through a
 * registration: it answers the POST and, in cases that leave the result open, also the list
 * request that the service sends to find out whether the number was added.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '@core/api/testing/test-api';
import type { CountryCode } from '@core/names/countries';
import { FavoriteNumberService } from './favorite-number.service';

const subscriber = '/api/v2.0/mobile/favorites/subscribers/50588001122';

test.each<[CountryCode, string]>([
  ['CO', 'https://cms'],
  ['GT', 'https://legacy'],
  ['BO', 'https://unara'],
])('%s reads the favourite numbers from %s', async (countryCode, base) => {
  const { http } = testApi({ countryCode });
  const numbers = TestBed.inject(FavoriteNumberService).getFavoriteNumber();
  http.expectOne(`${base}${subscriber}/plans?_format=json`).flush({ data: { message: 'none' } });
  expect(await numbers).toEqual({ data: { message: 'none' } });
});

/**
 * A timer callback runs after the promise callbacks already queued. The service has therefore
 * handled one answer, and sent any follow-up request, before the test looks for the next request.
 */
const settle = () => new Promise((done) => setTimeout(done));
/**
 * The `null` next to the real entry checks that the lookup skips empty entries, since
 * destructuring one would throw.
 */
const listWith = (formatValue: string) => ({ data: { favoritePlans: [{ favoriteNumbers: [{ formatValue }, null] }] } });
const done = 'Added';

// The third value is the reply to the list request, and `undefined` means that no such request may
// be sent. An expected `undefined` stands for a rejected registration.
test.each([
  ['that was accepted', { data: { result: { value: true, message: done } } }, undefined, { isKnown: true, text: done }],
  ['refused in a successful answer', { data: { result: { value: false, message: 'No' } } }, undefined, undefined],
  ['refused', 422, undefined, undefined],
  [
    'without an answer, but with its number in the list',
    'lost',
    listWith('+591 7000 0002'),
    { isKnown: true, text: '' },
  ],
  ['without an answer or its number in the list', 'lost', listWith('70000003'), undefined],
  [
    'without an outcome, but with its number in the list',
    { data: { result: null } },
    listWith('70000002'),
    { isKnown: true, text: '' },
  ],
  ['without an answer or a list', 'lost', 'lost', { isKnown: false }],
])('reports the outcome of a registration %s', async (_, answer, list, expected) => {
  const { http } = testApi({ countryCode: 'BO' });
  const slot = { msisdn: '50588001122', plan: { favoritePlan: { formatValue: 'F/1' } }, form: {}, previousRoute: '/' };
  const end = TestBed.inject(FavoriteNumberService)
    .register(slot, '70000002')
    .catch(() => undefined);
  const respond = async (url: string, told: object | number | string) => {
    const call = http.expectOne(`https://unara${subscriber}${url}`);
    if (typeof told === 'object') call.flush(told);
    else if (typeof told === 'number') call.flush({}, { status: told, statusText: 'any' });
    else call.error(new ProgressEvent('error'));
    await settle();
    return call.request.body;
  };
  // The plan id `F/1` has to arrive as `F%2F1`, or its slash would split the path into one more
  // segment.
  expect(await respond('/plans/F%2F1', answer)).toEqual({ favoriteNumber: '70000002', favoriteClass: 'EXNET' });
  if (list) await respond('/plans?_format=json', list);
  // Fails if a request is left unanswered, so a clear refusal or success must not trigger a
  // lookup.
  http.verify();
  expect(await end).toEqual(expected);
});
