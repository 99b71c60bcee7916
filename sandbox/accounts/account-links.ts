/*
 * Lets a customer add a mobile line or a home account and remove it again. A mobile line takes two
 * calls: the first sends a code to the phone, the second redeems it. A home account takes one
 * call, whose fields are compared with the records of `homeProofs`. The state is in two lists of
 * the customer: `lines` holds the accounts, and `linked` marks those among them that can be
 * removed. Each change updates both lists before the answer is built, because the answer may carry
 * tokens renewed for the changed customer.
 */
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import type { AddServiceTemplate } from '@core/records/linking';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import { Refusal, refuse } from '../http/endpoints';
import type { Line } from '../world/lines';
import { addServiceTemplate, homeProofs } from './account-link-forms';

/** Declares the endpoints that link lines and home accounts to a user, and remove them. */
export function accountLinkRoutes({ app, identity, world }: BackEnds): void {
  const { messages, tokens } = world;

  /**
   * Returns the answer to a change of the linked accounts. It contains new tokens, except for sessions that Auth0
   * renews.
   */
  const linkedAccountsAnswer = ({
    customer,
    signIn,
  }: CustomerCall): IdentityResponse<SessionTokens & { message?: string }> =>
    success(signIn.auth0 ? { message: 'success' } : tokens.renew(customer, signIn));

  // Doesn't look for duplicates, so callers must first make sure that the customer doesn't have
  // the line yet.
  const link = (call: CustomerCall, line: Line): IdentityResponse<SessionTokens> => {
    const { customer } = call;
    customer.lines.push(line);
    customer.linked.push(line);
    return linkedAccountsAnswer(call);
  };

  app.get('/api/secondary-account-link/configuration/uuid/:uuid', (call): AddServiceTemplate => {
    call.requireOwnUuid();
    return addServiceTemplate(world.country);
  });

  identity.post('/users/me/accounts/mobile', (call): IdentityResponse => {
    const { phone } = call.requireFields('phone', 'country');
    requireTrace(call);
    // Accepts the lower-case code of any country with a dialling code, such as `gt`. The request
    // that redeems the code accepts only the sandbox's own country.
    requireWord(call, 'country', ...Object.keys(DiallingCode).map((code) => code.toLowerCase()));
    if (!world.line(phone)) throw refusal(404, 'ACCOUNTS:ERR1', 'La línea no se reconoce');
    messages.sendCode('link a line', phone);
    return success({});
  });

  identity.put('/users/me/accounts/mobile', (call): IdentityResponse<SessionTokens> => {
    const { phone, code } = call.requireFields('phone', 'country', 'code');
    requireTrace(call);
    requireWord(call, 'country', world.country.toLowerCase());
    // The purpose and the phone must be the same as in the call of `sendCode` above.
    if (!messages.useCode('link a line', phone, code)) return unsuccessful('ACCOUNTS:ERR2', 'El código no es correcto');
    const line = world.line(phone);
    // An unknown line and one that the customer already has get the same answer.
    if (!line || call.customer.lines.includes(line)) throw new Refusal(409, { errors: [{ errorCode: 'ERR415' }] });
    return link(call, line);
  });

  identity.post('/users/me/accounts/home', (call): IdentityResponse<SessionTokens> => {
    requireTrace(call);
    // `trace` isn't part of a proof, and it would spoil the comparison of names below.
    const { trace: _, ...sent } = call.body;
    const names = (record: object) => Object.keys(record).sort().join(', ');
    // Selects the records with exactly the field names that were sent, in whatever order. A
    // missing or additional field therefore ends in status 400, while correct names with wrong
    // values end in 404 below.
    const proofs = homeProofs(world.unlinkedHome).filter((proof) => names(proof) === names(sent));
    if (!proofs.length) throw refuse(400, `No home account is found by ${names(sent)}`);

    // Refuse the number of one identity document with the status 200 and that of another with an error status, because
    // real back ends do both.
    if (sent['documentNumber'] === '1111111') return unsuccessful('SYNC_ACCOUNTS_BY_DOCUMENT:ERR1');
    if (sent['documentNumber'] === '2222222') throw refusal(409, 'SYNC_ACCOUNTS_BY_DOCUMENT:ERR2', 'Usa tu línea');
    // The comparison is strict: the number 8123456 doesn't match the text '8123456'.
    const isRight = (proof: Record<string, string>) =>
      Object.entries(proof).every(([name, text]) => sent[name] === text);
    if (!proofs.some(isRight)) throw refusal(404, 'ACCOUNTS:ERR1', 'La cuenta no se reconoce');
    // A repeated request succeeds if the account is already linked, because the first answer may have been lost.
    return call.customer.lines.includes(world.unlinkedHome)
      ? linkedAccountsAnswer(call)
      : link(call, world.unlinkedHome);
  });

  identity.delete('/users/me/accounts/billingaccounts/:id', (call): IdentityResponse<SessionTokens> => {
    requireTrace(call);
    call.requireFields('sourceSystemId', 'country');
    // Here the country is compared in upper case, unlike in the requests that link a line.
    requireWord(call, 'country', world.country);
    const { customer } = call;
    const line = customer.lines.find(({ account }) => account.billingAccountId === call.path['id']);
    if (!line) throw refusal(404, 'ACCOUNTS:ERR3', 'La cuenta no está asociada');
    // A line outside `linked` is the customer's own and stays.
    if (!customer.linked.includes(line)) return unsuccessful('ACCOUNTS:ERR4', 'La cuenta es tuya');
    // The line must leave both lists. If it stayed in `lines` alone, the account list would show
    // the customer as its owner.
    customer.lines = customer.lines.filter((other) => other !== line);
    customer.linked = customer.linked.filter((other) => other !== line);
    return linkedAccountsAnswer(call);
  });
}
