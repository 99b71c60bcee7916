/*
 * Checks that accented claims survive decoding, and that a text without a dot gives undefined
 * instead of throwing.
 */
import { expect, test } from 'vitest';
import { decodeIdToken } from './id-token';
import { tokenWith } from '../session/testing/test-session';

test('reads the e-mail of a token with accents and without padding', () => {
  expect(decodeIdToken(tokenWith({ email: 'maría.ñandú@norvo.com' }))?.email).toBe('maría.ñandú@norvo.com');
  expect(decodeIdToken('no token')).toBeUndefined();
});
