/*
 * Starts a sandbox server and exercises its identity endpoints over HTTP. Requests go out through
 * send, and outcome reduces an answer to one value that a test can compare. Where the answer
 * doesn't tell enough, the tests look into sandbox.state for token claims, sent messages and
 * customers. The order of calls within a test matters, because codes, captchas and temporary
 * passwords are used up along the way.
 */
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { createSandbox, type Sandbox } from '../server';
import { PASSWORD } from '../world/customers';

let sandbox: Sandbox;
let address: string;

// A new sandbox for each test keeps changed passwords, linked lines and sent messages from
// reaching the next one.
beforeEach(async () => {
  sandbox = createSandbox({ country: 'PA', dist: '/nowhere' });
  address = await sandbox.start();
});
afterEach(() => sandbox.stop());

type Answer = IdentityResponse<SessionTokens & Record<string, string>>;

/** Sends a request as the app does and returns the answer, even if it is a refusal. */
async function send(method: 'POST' | 'PUT', path: string, body: object, token?: string | null): Promise<Answer> {
  const headers = {
    'x-api-key': 'sandbox-key',
    'content-type': 'application/json',
    ...(token && { authorization: `Bearer ${token}` }),
  };
  const trace = { creationChannel: 'viredove', creationChannelType: 'phone' };
  // The body is spread last, so a test that passes its own trace replaces the default one.
  const sent = { method, headers, body: JSON.stringify({ trace, ...body }) };
  return (await (await fetch(`${address}/backend/identity${path}`, sent)).json()) as Answer;
}

/**
 * Returns the code in the field `status` of an answer, such as "LOGIN:ERR1". If the answer has no such code, returns
 * "in" if it opens a session, otherwise its field `success`.
 */
const outcome = ({ success, status, body }: Answer) =>
  (Array.isArray(status) && status[0]?.code) || (body?.IdToken ? 'in' : success);

/**
 * The country is in small letters because /auth/login compares it with country.toLowerCase(); most
 * other endpoints here take "PA".
 */
const signIn = async (username: string, password = PASSWORD) =>
  outcome(await send('POST', '/auth/login', { username, password, country: 'pa' }));

const claimsOf = ({ body }: Answer) => sandbox.state.tokens.read(body?.IdToken ?? '');

const party = { givenName: 'Olga', familyName: 'Mora' };
const newUser = { password: 'Nueva123!', party, appCountry: 'pa' };

describe('a sign-up', () => {
  test('is confirmed by the code sent to the phone, which is valid once', async () => {
    const phone = '61234567';
    const confirm = (confirmationCode: string) =>
      send('POST', '/auth/confirm-sign-up', { username: phone, confirmationCode, country: 'pa', deviceId: 'd' });

    expect(outcome(await send('POST', '/users', { ...newUser, phone }))).toBe('PUBLIC-SELF-SIGN-UP:ERR2');
    // This attempt also calls sendConfirmation before it is refused, as the obstacle "unconfirmed"
    // does in sign-in.ts.
    expect(await signIn(phone, newUser.password)).toBe('LOGIN:ERR1');
    // A wrong code must not use up the right one, which is still accepted in the next step.
    expect(outcome(await confirm('654321'))).toMatch(/ERR/);
    expect(outcome(await confirm('123456'))).toBe(true);
    expect(outcome(await confirm('123456'))).toMatch(/ERR/);
    expect(await signIn(phone, newUser.password)).toBe('in');
    expect(sandbox.state.customer(phone)?.lines).toHaveLength(1);
  });

  test('is confirmed by the link in the mail', async () => {
    const email = 'olga@kelda.test';
    expect(outcome(await send('POST', '/users', { ...newUser, email }))).toBe('PUBLIC-SELF-SIGN-UP:ERR1');
    expect(await signIn(email, newUser.password)).toBe('LOGIN:ERR1');
    // The refused sign-in above calls sendConfirmation too, so there can be several mails to this
    // address; find takes the first.
    const { link = '' } = sandbox.state.messages.sent.find(({ to }) => to === email) ?? {};
    expect((await fetch(link)).status).toBe(200);
    expect(await signIn(email, newUser.password)).toBe('in');
  });

  // The capital in "Ana" checks that letter case doesn't make an address new. The phone number has
  // no prefix, as sign-ups require, though the customer's own number is 50765512101.
  test.each([{ email: 'Ana@kelda.test' }, { phone: '65512101' }])(
    'is refused with %o, which another customer has',
    async (taken) => {
      expect(outcome(await send('POST', '/users', { ...newUser, ...taken }))).toBe('PUBLIC-SELF-SIGN-UP:ERR3');
    },
  );
});

test('a reset password replaces the old one', async () => {
  const user = { username: '65512101', country: 'PA' };
  const replace = () =>
    send('PUT', '/auth/forgot-password', { ...user, confirmationCode: '123456', newPassword: 'Nueva123!' });
  // No code has been requested yet, so even the right digits are refused.
  expect(outcome(await replace())).toMatch(/ERR/);
  await send('POST', '/auth/forgot-password', user);
  expect(outcome(await replace())).toBe(true);
  // The reset named the customer by phone number, but the sign-ins use the e-mail address: both
  // lead to the same customer and password.
  expect([await signIn('ana@kelda.test'), await signIn('ana@kelda.test', 'Nueva123!')]).toEqual(['LOGIN:ERR2', 'in']);
});

test('a temporary password can be replaced once, in the sign-in that used it', async () => {
  const username = 'sinclave@kelda.test';
  // The body of this answer holds challengeName and session, which replace sends back to answer
  // the challenge.
  const { body } = await send('POST', '/auth/login', { username, password: PASSWORD, country: 'pa' });
  const replace = (more: object) =>
    send('POST', '/auth/login', { username, password: 'Nueva123!', country: 'PA', ...body, ...more });
  // The argument is spread after the body, so this session id overrides the real one and matches
  // no challenge.
  expect(outcome(await replace({ session: 'another' }))).toBe('LOGIN:ERR3');
  expect(outcome(await replace({}))).toBe('in');
  // The session id is still known, but the customer no longer has a temporary password, hence ERR2
  // and not ERR3.
  expect(outcome(await replace({}))).toBe('LOGIN:ERR2');
  expect(await signIn(username, 'Nueva123!')).toBe('in');
});

describe('a session without a password', () => {
  // The answer to the first request is dropped: if that request is refused, no code is sent and
  // the second one fails, which is what callers see.
  async function byCode(phone: string): Promise<Answer> {
    await send('POST', '/auth/login/phone', { phone, country: 'PA' });
    return send('PUT', '/auth/login/phone', { phone, country: 'PA', code: '123456' });
  }

  test('becomes a full session when the user sets a first password, which later requests must repeat', async () => {
    const session = await byCode('50765511001');
    expect(claimsOf(session)).toMatchObject({ hasPwd: 'false', secLogin: 'false' });
    const token = session.body?.IdToken;
    const wanted = { password: 'Nueva123!', mfa: { deviceId: 'd' }, appCountry: 'PA' };
    const ask = (more: object) => send('POST', '/users/me/auth/set-password-flow', { ...wanted, ...more }, token);
    // Without an argument, otp is undefined and JSON.stringify leaves the field out, so the
    // request carries no code at all.
    const set = (otp?: string) => send('POST', '/users/me/auth/set-password', { ...wanted, otp }, token);

    expect(outcome(await ask({ email: 'ana@kelda.test' }))).toBe('SET-PASSWORD-OTP:EMAIL-ALREADY-EXIST');
    expect(outcome(await ask({}))).toBe('SET-PASSWORD-OTP:OTP-SENT');
    expect(outcome(await set())).toMatch(/ERR/);
    // The attempt without a code did not use up the one that was sent. The claims are strings, not
    // booleans.
    expect(claimsOf(await set('123456'))).toMatchObject({ hasPwd: 'true', secLogin: 'true' });
    // The old token still works here, but the customer now has a password, so a different one is
    // refused as wrong instead of being taken as a first choice.
    expect(outcome(await ask({ password: 'Otra1234!' }))).toBe('SET-PASSWORD:ERR1');
  });

  test("is refused if the line's user signs in by e-mail", async () => {
    expect(outcome(await byCode('50765511101'))).toBe('HE-OTP-LOGIN:ERR1');
  });

  test('opens for a line of another country that no user has linked yet', async () => {
    expect(outcome(await byCode('573001234567'))).toBe('in');
    // This is the number of the line before, 3001234567, behind the prefix 507 instead of 57, and
    // no such line is recognised.
    expect(outcome(await byCode('5073001234567'))).toMatch(/ERR/);
  });

  test('links a line, and refuses to link it again', async () => {
    const token = (await byCode('50765512101')).body?.IdToken;
    const line = { phone: '50761234567', country: 'pa' };
    // Linking takes two requests, one for the code and one that returns it. Both are repeated in
    // the second call, so the refusal isn't due to a used code.
    const link = async () => {
      await send('POST', '/users/me/accounts/mobile', line, token);
      return send('PUT', '/users/me/accounts/mobile', { ...line, code: '123456' }, token);
    };
    expect(outcome(await link())).toBe('in');
    // This refusal has neither success nor status, so outcome would return undefined; the whole
    // answer is compared instead.
    expect(await link()).toEqual({ errors: [{ errorCode: 'ERR415' }] });
  });
});

test('a captcha can be answered only once, and the sign-in link is sent to the phone number with its prefix', async () => {
  const common = { device: { id: 'd' }, appCountry: 'PA' };
  const { body } = await send('POST', '/auth/captcha/challenge', common);
  const magicLink = { destinationAppUseCase: 'ott_web', destinationAppCountry: 'PA', platform: 'web' };
  const captcha = { requestId: body?.['requestId'], answer: '123456' };
  const ask = () => send('POST', '/auth/magic-links', { ...common, username: '50765512101', magicLink, captcha });
  expect(outcome(await ask())).toBe(true);
  // The captcha was removed by the first answer, so the same right answer now fails.
  expect(outcome(await ask())).toMatch(/ERR/);
  // toMatchObject also compares the length of arrays, so this proves that the second request sent
  // nothing.
  expect(sandbox.state.messages.sent).toMatchObject([{ to: '50765512101', link: expect.stringContaining('ott=') }]);
});

test.each([
  ['ana@kelda.test', 'in'],
  ['nadie@kelda.test', 'SOCIAL_LOGIN:ERR3'],
  ['sinverificar@kelda.test', 'SOCIAL_LOGIN:ERR2'],
  [undefined, 'SOCIAL_LOGIN:ERR1'],
])('a sign-in through Google with the address %s has the outcome %s', async (email, expected) => {
  // Without an address the request has only the trace, which is what the app sends when the
  // provider gives no token.
  const body = email ? { email, appCountry: 'PA', hyperProfile: { provider: 'google', token: 't' } } : {};
  expect(outcome(await send('POST', '/auth/login/social', body))).toBe(expected);
});

test.each([
  ['a sign-in with the country in capitals', '/auth/login', { username: 'ana', password: PASSWORD, country: 'PA' }],
  ['a request for a code to a phone number without prefix', '/auth/login/phone', { phone: '65512101', country: 'PA' }],
  ['a sign-up for a phone number with prefix', '/users', { ...newUser, phone: '50761234567' }],
  [
    'a password reset for a phone number with two prefixes',
    '/auth/forgot-password',
    { username: '50750765512101', country: 'PA' },
  ],
])('%s is refused', async (_, path, body) => {
  const { success, body: given } = await send('POST', path, body);
  // Some refusals have no field success, so a missing one counts as false. A body would mean that
  // the request was accepted in part.
  expect([success ?? false, given]).toEqual([false, undefined]);
  expect(sandbox.state.messages.sent).toEqual([]);
});
