import { listOf } from '@core/format/values';
import { type CountryCode, countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { DigitalIdentity } from '@core/records/identity';
import { contactsOf } from '../contacts/contact-rules';

export interface ProfileRow {
  id: string;
  /** Translation key of the row's label. */
  label: string;
  values: { text: string; isVerified?: boolean }[];
  /** Translation key of the text that the row shows if the user has no such data. */
  hint?: string;
  /** Route, below the profile, of the page that changes the data. Undefined if the user can't change it. */
  page?: string;
  event: string;
}

/**
 * Returns the rows of the profile, which show the user's data. The main phone and e-mail address can be set only once,
 * so their rows open a page only while they are missing.
 */
export function profileRows(user: DigitalIdentity, country: CountryCode): ProfileRow[] {
  const { party, phone, email, contactMedium } = user;
  const documents = listOf(user.identificationList);
  const isWithoutContacts = contactMedium && !contactsOf(user).length;
  const main = (text: string | null | undefined, isVerified: boolean, page: string): Partial<ProfileRow> =>
    text ? { values: [{ text, isVerified }] } : { hint: 'PROFILE.NO_MOBILE_EMAIL', page };

  const rows: (Partial<ProfileRow> & Omit<ProfileRow, 'values'>)[] = [
    {
      id: 'onChangeName',
      label: 'PROFILE.NAME',
      values: [{ text: party?.formattedName || `${party?.givenName ?? ''} ${party?.familyName ?? ''}`.trim() }],
      page: RouteNames.changeName,
      event: 'Edit Name Button Clicked',
    },
    {
      id: 'onViewDocument',
      label: 'PROFILE.DOCUMENT',
      values: documents.map(({ documentType, documentNumber, documentVerified }) => ({
        text: `${documentType ?? ''} ${documentNumber ?? ''}`.trim(),
        isVerified: documentVerified === true,
      })),
      hint: documents.length ? undefined : 'PROFILE.NO_DOCUMENT',
      page: documents.length ? RouteNames.viewDocument : `${RouteNames.viewDocument}/${RouteNames.addDocumentPage}`,
      event: 'Add Documents Button Clicked',
    },
    {
      id: 'onPhone',
      label: 'PROFILE.MOBILE',
      event: 'Edit Phone Button Clicked',
      ...main(phone, user.phoneVerified === true, RouteNames.editPhone),
    },
    {
      id: 'onEmail',
      label: 'PROFILE.EMAIL',
      event: 'Edit Email Button Clicked',
      ...main(email, user.emailVerified === true, RouteNames.editEmail),
    },
    {
      id: 'onOtherPhoneEmail',
      label: 'PROFILE.CONTACT',
      hint: 'PROFILE.OTHER_CONTACT',
      page: isWithoutContacts
        ? `${RouteNames.otherPhoneEmail}/${RouteNames.addOtherPhoneEmail}`
        : RouteNames.otherPhoneEmail,
      event: 'Add Additional Methods Clicked',
    },
  ];
  return rows
    .filter(({ id }) => id !== 'onPhone' || countryRules[country].hasLines)
    .map((row) => ({ values: [], ...row }));
}
