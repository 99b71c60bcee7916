/*
 * Tests the sandbox from outside, through real HTTP requests to a server that is started anew for
 * each test with a tiny build in a temporary folder. Most tests sign in first and send the token
 * that they get to the app back end. Some also reach into `sandbox.state`, which is the same data
 * that the endpoints use, to prepare a situation or to check its outcome.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { PublicKeyAnswer } from '@core/records/cards';
import type { CoreBalances, DataBuckets } from '@core/records/consumption';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import { afterEach, beforeEach, describe, expect, test } from 'vitest';
import { encryptCardData } from '../src/app/core/payment/card-encryption';
import { createSandbox, type Sandbox } from './server';
import { PASSWORD } from './world/customers';
import { addPackage, owed, payBill, spend } from './world/lines';

/**
 * Assigned before each test, so helpers that use them, such as `accountsOf`, can be called only
 * inside a test or hook.
 */
let dist: string;
let sandbox: Sandbox;
let address: string;

beforeEach(async () => {
  dist = await mkdtemp(join(tmpdir(), 'kelda-'));
  await writeFile(join(dist, 'index.html'), '<title>Kelda</title>');
  // The settings must be on disk before `start`, which reads the country and the API key from them
  // to create the back ends.
  await writeFile(join(dist, 'settings.json'), JSON.stringify({ countryCode: 'PA', identityApiKey: 'key' }));
  sandbox = createSandbox({ dist });
  address = await sandbox.start();
});
afterEach(async () => {
  // The server stops first because it reads files from the folder while it answers.
  await sandbox.stop();
  await rm(dist, { recursive: true });
});

/**
 * The API key has to equal `identityApiKey` in the settings written above.
 */
const key = { 'x-api-key': 'key', 'content-type': 'application/json' };
const trace = { creationChannel: 'viredove', creationChannelType: 'email' };

async function signIn(user: string, more: object = {}): Promise<SessionTokens & IdentityResponse> {
  const body = JSON.stringify({ username: `${user}@kelda.test`, password: PASSWORD, country: 'pa', trace, ...more });
  const response = await fetch(`${address}/backend/identity/auth/login`, { method: 'POST', headers: key, body });
  const answer = (await response.json()) as IdentityResponse<SessionTokens>;
  // Lifts the tokens out of the answer's body, so that tests can read `IdToken` directly. An
  // answer without a body adds nothing.
  return { ...answer, ...answer.body };
}

/** Returns the headers that the app sends to the app back end. */
const asApp = (token: string | null | undefined) => ({ authorization: `Bearer ${token}`, 'client-version': '1.0.0' });

const accountsOf = (user: string) =>
  `${address}/backend/unara/api/v2.0/party/uuid/${sandbox.state.customer(user)?.uuid}/accounts?_format=json`;

describe('a request is refused', () => {
  // The second column names the headers to send, and only its keys count, not their values. `all`
  // sends both headers, so that the unknown word in the address is the only thing left to refuse.
  test.each([
    ['without a bearer token', {}, '', 401, 'The bearer token is missing'],
    ['without the app version', { authorization: true }, '', 400, 'The header "client-version" is missing'],
    ['with an unknown word in its address', { all: true }, '&page=2', 400, '"page" is unknown in the address'],
  ])('%s', async (_, sent, query, status, message) => {
    const { 'client-version': version, authorization } = asApp((await signIn('ana')).IdToken);
    const headers = new Headers({
      ...('all' in sent && { 'client-version': version }),
      ...(('all' in sent || 'authorization' in sent) && { authorization }),
    });
    const response = await fetch(accountsOf('ana') + query, { headers });
    expect([response.status, await response.json()]).toEqual([status, { message }]);
  });

  test("if it asks for another customer's accounts", async () => {
    const headers = asApp((await signIn('ana')).IdToken);
    expect((await fetch(accountsOf('bruno'), { headers })).status).toBe(403);
    // The address of a balance contains a phone number instead of a uuid, so the ownership of
    // lines is tested separately from that of the uuid.
    const number = sandbox.state.customer('bruno')?.lines[0].account.msisdn;
    const balance = `${address}/backend/unara/api/v2.0/mobile/upselling/subscribers/${number}/balances?_format=json`;
    expect((await fetch(balance, { headers })).status).toBe(403);
  });
});

test('after the renewal of an expired token, the refused request can be repeated once without the app version', async () => {
  const { IdToken, RefreshToken } = await signIn('ana');
  // Without `sessions`, only the tokens expire, and the refresh token can still renew them.
  sandbox.expireTokens();
  const refused = await fetch(accountsOf('ana'), { headers: asApp(IdToken) });
  expect([refused.status, await refused.json()]).toEqual([401, { message: 'Expired token' }]);

  const renewal = await fetch(`${address}/backend/identity/auth/refresh-token`, {
    headers: { ...key, 'x-refresh-token': `${RefreshToken}`, 'x-id-token': `${IdToken}` },
  });
  const { body } = (await renewal.json()) as IdentityResponse<SessionTokens>;
  // Leaves out `client-version` on purpose. The first repetition gets 200 and the second 400,
  // which shows that the exception is used up after one request.
  const again = () => fetch(accountsOf('ana'), { headers: { authorization: `Bearer ${body?.IdToken}` } });
  expect((await again()).status).toBe(200);
  expect((await again()).status).toBe(400);
});

test('a purchase from the balance reduces it, and the package appears', async () => {
  const [line] = sandbox.state.customer('ana')?.lines ?? [];
  // Copied before `spend` changes the line. If the balance is 5, spending 5.01 is refused, and
  // spending 4.50 leaves the 0.50 that the back end must report below.
  const { balance } = line;
  expect(spend(line, balance + 0.01)).toBe(false);
  expect(spend(line, balance - 0.5)).toBe(true);
  addPackage(line, { name: 'Internet 1 GB', unit: 'data', total: 1024, days: 1 });

  const headers = asApp((await signIn('ana')).IdToken);
  const read = async <Answer>(what: string): Promise<Answer> => {
    const url = `${address}/backend/unara/api/v2.0/mobile/upselling/subscribers/${line.account.msisdn}/${what}?_format=json`;
    return (await (await fetch(url, { headers })).json()) as Answer;
  };
  expect((await read<CoreBalances>('balances')).data?.coreBalance).toMatchObject({
    value: 0.5,
    formattedValue: 'B/. 0.50',
  });
  const { data } = await read<DataBuckets>('balances/datadetail');
  expect(Object.values(data?.bucketsList ?? {})[0]?.name?.value).toBe('Internet 1 GB');
});

test('a bill can be paid in parts, but not with more than is owed', () => {
  const [line] = sandbox.state.customer('bruno')?.lines ?? [];
  // Copied before the payment. If 45 is owed, paying 10 leaves 35, so a second payment of 45 is
  // refused and 35 remains owed.
  const due = owed(line.bill);
  expect(payBill(line, 10)).toBe(true);
  expect(payBill(line, due)).toBe(false);
  expect(owed(line.bill)).toBe(due - 10);
});

test('a fault fails the given number of requests, and a request whose answer is lost is still handled', async () => {
  const { IdToken } = await signIn('ana');
  const ask = () => fetch(accountsOf('ana'), { headers: asApp(IdToken) });
  sandbox.faults.add({ path: '/accounts', status: 500, body: { message: 'Roto' }, times: 1 });
  expect(await (await ask()).json()).toEqual({ message: 'Roto' });
  sandbox.faults.add({ path: '/accounts', drop: 'answer', times: 1 });
  // The loss can show up in `fetch` or only while the body is read, so both are part of the
  // promise that must be rejected.
  await expect(ask().then((answer) => answer.json())).rejects.toThrow();
  // The log holds the status that the back end gave, although the client never received it.
  expect(sandbox.requests.to('/accounts').at(-1)?.status).toBe(200);
  expect((await ask()).status).toBe(200);
});

test('decrypts card data that the app has encrypted, and refuses unencrypted data', async () => {
  const { IdToken } = await signIn('ana');
  const uuid = sandbox.state.customer('ana')?.uuid;
  const url = `${address}/backend/unara/api/v2.0/payment/mobile/uuid/${uuid}/code?_format=json`;
  const { body } = (await (await fetch(url, { headers: asApp(IdToken) })).json()) as PublicKeyAnswer;
  const card = { numberCard: '4111111111111111', cvv: '123', nameCard: 'ANA MORALES' };

  const encrypted = await encryptCardData(card, body?.publicKey);
  // The second alternative finds the security code only at the end of a JSON string, so that the
  // digits 123 elsewhere in the encrypted text don't fail the test.
  expect(JSON.stringify(encrypted)).not.toMatch(/4111|123"/);
  expect(sandbox.state.cardKeys.decryptCardData(encrypted)).toEqual(card);
  expect(() => sandbox.state.cardKeys.decryptCardData(card)).toThrow('not encrypted');
});

test('the running sandbox changes its country when the settings on disk change', async () => {
  await writeFile(join(dist, 'settings.json'), JSON.stringify({ countryCode: 'GT', identityApiKey: 'key' }));
  // This request is what makes the sandbox notice the new country, so it must come before the
  // state is read. Customers that were looked up earlier belong to the replaced world.
  expect(await (await fetch(`${address}/settings.json`)).json()).toMatchObject({ countryCode: 'GT' });
  expect(sandbox.state.customer('ana')?.phone).toMatch(/^502/);
});

test('addresses of the app get its page, and missing scripts the status 404', async () => {
  // No such file exists, so the text comes from the title in `index.html`. A missing script must
  // not get this page, as the browser would try to run HTML.
  expect(await (await fetch(`${address}/ingresar/correo-contraseña`)).text()).toContain('Kelda');
  expect((await fetch(`${address}/chunk-ABCDEFGH.js`)).status).toBe(404);
});
