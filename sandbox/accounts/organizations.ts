/*
 * Keeps the organisations of business accounts and the people who may use them, in memory.
 * Requests name an account by its owner's document number, which `accountIn` looks up among the
 * customer's own accounts; `userIn` builds on it for requests about a person. An account needs an
 * organisation before people can be added or removed. The handlers change the stored objects in
 * place, so the next request for the roles shows the result.
 */
import { randomUUID } from 'node:crypto';
import type { IdentificationDocument, IdentityResponse } from '@core/records/identity';
import type { CustomerAccountOption, OrganizationUser, RolesTemplate } from '@core/records/organizations';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, success } from '../back-ends/identity-answers';
import { Call, refuse } from '../http/endpoints';
import type { Customer } from '../world/customers';

/**
 * `organization` is null until one is created, and `users` may be missing until the first person
 * is added. Each user needs a `uuid`, because requests name existing people by it.
 */
interface OwnedAccount extends CustomerAccountOption {
  customerAccountId: string;
  organization: { name: string } | null;
  users?: (OrganizationUser & { uuid: string })[];
}

const roles = ['admin', 'miembro', 'readonly'];

/** Declares the endpoints for the users of a business account and their roles. */
export function organizationRoutes({ content, identity, world }: BackEnds): void {
  // The key is the customer object itself. The accounts are made at the first request and then
  // kept, because making them again would lose all changes and give the users new identifiers.
  const owned = new Map<Customer, OwnedAccount[]>();
  const accountsOf = (customer: Customer): OwnedAccount[] => {
    const known = owned.get(customer) ?? startingAccounts(customer, world.country);
    owned.set(customer, known);
    return known;
  };
  /** Finds the business account whose owner has the identity document given in the request. */
  const accountIn = (call: CustomerCall): OwnedAccount => {
    const document = call
      .within('organizationDocument')
      .requireFields('documentType', 'documentNumber', 'documentAppCountry');
    // Only the number decides; the type and the country merely have to be present.
    const isIts = ({ partyOwner }: OwnedAccount) =>
      partyOwner?.identificationPartyOwner?.documentNumber === document.documentNumber;
    const account = accountsOf(call.customer).find(isIts);
    if (!account) throw refusal(404, 'ORGANIZATION:ERR1', 'El documento no es de una cuenta suya');
    return account;
  };

  content.get('/api/organizations/uuid/:uuid/roles', (call): { config: RolesTemplate } => {
    call.requireOwnUuid();
    const options = accountsOf(call.customer);
    return {
      config: {
        title: { value: 'Permisos y accesos', show: true },
        description: { value: 'Elige quién puede acceder a los servicios de tu cuenta', show: true },
        actions: {
          accountList: { show: true, placeholder: 'Selecciona una cuenta', options },
          addUser: { show: true, label: 'AÑADIR USUARIO' },
        },
      },
    };
  });

  identity.post('/users/me/organizations', (call): IdentityResponse => {
    requireTrace(call);
    const { organizationName: name } = call.requireFields('organizationType', 'organizationName');
    const account = accountIn(call);
    if (account.organization) throw refusal(409, 'ORGANIZATION:ERR2', 'La cuenta ya tiene una organización');
    account.organization = { name };
    return success({});
  });

  // Serves two purposes: an entry with the `uuid` of a known person changes that person's role,
  // and an entry without one adds somebody.
  identity.post('/users/me/organizations/users', (call): IdentityResponse => {
    const { account, entry, user } = userIn(call);
    const { organizationUserRole } = entry.requireFields('organizationUserType', 'organizationUserRole');
    requireWord(entry, 'organizationUserRole', ...roles);
    if (user) {
      user.organizationUserRole = organizationUserRole;
      return success({});
    }
    // Name and contact data are required only here, since a change of role needs none of them.
    const { givenName, familyName, email, phone } = entry.requireFields('givenName', 'familyName', 'email', 'phone');
    account.users ??= [];
    if (account.users.some((one) => one.email === email)) {
      throw refusal(409, 'ORGANIZATION:ERR3', 'La persona ya tiene acceso');
    }
    // `email` and `phone` must follow the spread, because `person` fills in values of its own for
    // both.
    account.users.push({ ...person(givenName, familyName, organizationUserRole), email, phone });
    return success({});
  });

  identity.delete('/users/me/organizations/users', (call): IdentityResponse => {
    const { account, user } = userIn(call);
    // `userIn` lets an entry without `uuid` pass, because adding a person needs that. Without this
    // check, such a request would remove nobody and still succeed.
    if (!user) throw refuse(400, 'Nobody is named');
    account.users = account.users?.filter((one) => one !== user);
    return success({});
  });

  // Finds the account and the person of a request. The returned `user` is undefined only if the
  // entry names no `uuid`; an unknown one is refused.
  function userIn(call: CustomerCall) {
    requireTrace(call);
    call.requireFields('appCountry');
    const account = accountIn(call);
    if (!account.organization) throw refusal(404, 'ORGANIZATION:ERR4', 'La cuenta no tiene una organización');
    // Only the first entry counts. A value that isn't an array is treated like an empty one and
    // refused.
    const [given] = Array.isArray(call.body['users']) ? call.body['users'] : [];
    if (!given) throw refuse(400, 'The field "users" is missing');
    // Wrapping the entry as the body of a call lets `requireFields` and `requireWord` check it
    // like a whole request.
    const entry = new Call(call.request, {}, {}, given);
    const user = account.users?.find(({ uuid }) => uuid === given.uuid);
    if (given.uuid && !user) throw refusal(404, 'ORGANIZATION:ERR5', 'La persona no tiene acceso');
    return { account, entry, user };
  }
}

/**
 * Returns the accounts of a business customer: the first has users, the second has none yet, and the third has no
 * organisation.
 */
function startingAccounts({ lines, givenName, familyName }: Customer, country: string): OwnedAccount[] {
  const business = lines.filter(({ account }) => account.partyType === 'business');
  return business.map(({ account }, place) => {
    // The position makes the numbers distinct, which `accountIn` relies on: the first account gets
    // 155660201-2-2019, the second 155661201-2-2019.
    const document: IdentificationDocument = {
      documentType: 'RUC',
      documentNumber: `15566${place}201-2-2019`,
      documentAppCountry: country,
      issuingCountry: country,
    };
    const users = [person('Rita', 'Soto', 'admin'), person('Marco', 'Díaz', 'readonly')];
    // Spreading `false` adds nothing, so accounts after the first have no `users` at all.
    return {
      customerAccountId: account.customerAccountId ?? '',
      customerAccountIdAlias: account.planName ?? 'Cuenta',
      organization: place < 2 ? { name: `${givenName} ${familyName}` } : null,
      ...(place === 0 && { users }),
      partyOwner: {
        partyType: 'business',
        formattedName: `${givenName} ${familyName}`,
        identificationPartyOwner: document,
      },
    };
  });
}

/**
 * Functions above may use this constant, because they run only at a request, when the module has
 * been loaded completely.
 */
const person = (givenName: string, familyName: string, organizationUserRole: string) => ({
  uuid: randomUUID(),
  givenName,
  familyName,
  email: `${givenName.toLowerCase()}@kelda.test`,
  phone: '60010203',
  organizationUserType: 'org-user',
  organizationUserRole,
});
