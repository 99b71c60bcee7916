/*
 * Answers with the customer's accounts and with the tabs of a single account. The list is built
 * from `lines` and `linked` at each request, so it shows a linked or removed account at once.
 * `templateOf` composes the tabs.
 */
import type { AccountsData, TabTemplate } from '@core/records/account';
import type { BackendResponse } from '@core/records/backend';
import type { BackEnds } from '../back-ends/back-ends';
import { refuse } from '../http/endpoints';
import { isMobile, planOf } from '../world/lines';
import { templateOf } from './templates';

export function accountRoutes({ app, world }: BackEnds): void {
  app.get('/api/v2.0/party/uuid/:uuid/accounts?_format=json', (call): BackendResponse<AccountsData> => {
    call.requireOwnUuid();
    const { uuid, givenName, familyName, email, lines, linked } = call.customer;
    return {
      data: {
        uuid,
        givenName,
        familyName,
        email,
        authTime: call.signIn.at,
        accountList: lines.map((line) => ({ ...line.account, partyRole: linked.includes(line) ? 'user' : 'owner' })),
      },
      config: {},
    };
  });

  app.get('/api/v2.0/:unit/:kind/:number/templates?platform&billingType&[anonId]&_format=json', (call): TabTemplate => {
    const line = call.ownLine();
    const plan = planOf(line.account);
    // Path and query must describe the line as the sandbox knows it. A hybrid line, for example,
    // is requested with `mobile`, `subscribers` and `billingType=hybrid`; a different billing type
    // gets status 400.
    call.requirePathWord('unit', [isMobile(line) ? 'mobile' : 'home']);
    call.requirePathWord('kind', [isMobile(line) ? 'subscribers' : 'billingaccounts']);
    if (call.query['billingType'] !== plan) throw refuse(400, `"billingType" of this account is "${plan}"`);
    return templateOf(line.account, world, call.origin);
  });
}
