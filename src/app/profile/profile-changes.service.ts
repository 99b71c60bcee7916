import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { confirmChange, requireNotRefused } from '@core/api/verdict';
import type { ContactMedium, DigitalIdentity, IdentityResponse } from '@core/records/identity';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { UserInfoService } from '@core/session/user-info.service';
import { SETTINGS } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';
import { type Contact, type ContactKind, contactsOf } from './contacts/contact-rules';

/** Phone or e-mail address of the user to which a one-time code was sent. */
export type CodeDestination = Partial<Record<ContactKind, string | null>>;

type Answer<Body = unknown> = Promise<IdentityResponse<Body> | undefined>;
/**
 * Result of changing the user's data: true if the change is made, undefined if the session has ended meanwhile. Rejects
 * if the back end refused the change.
 */
type Done = Promise<true | undefined>;

@Injectable({ providedIn: 'root' })
export class ProfileChangesService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly device = inject(DeviceIdentityService);
  private readonly settings = inject(SETTINGS);
  private readonly users = inject(UserInfoService);
  private readonly meApiUrl = `${this.api.identityServer}/users/me`;

  rename(givenName: string, familyName: string): Done {
    const { dateOfBirth, gender } = this.user.party ?? {};
    const party = { givenName, familyName, ...(dateOfBirth && { dateOfBirth }), ...(gender && { gender }) };
    const request = this.patch({ party, appCountry: this.appCountry }, 'update_user');
    return this.confirmByReload(request, () => {
      const now = this.user.party;
      return now?.givenName === givenName && now.familyName === familyName;
    });
  }

  addContact(kind: ContactKind, value: string): Done {
    const contactMedium = entryOf(kind, value, true);
    const request = this.patch({ contactMedium, appCountry: this.appCountry.toUpperCase() });
    return this.confirmByReload(request, () => this.contact(kind, value) !== undefined);
  }

  removeContact({ kind, value }: Contact): Done {
    const contactMedium = entryOf(kind, value, false);
    const request = this.patch({ contactMedium, appCountry: this.appCountry }, 'update_user');
    return this.confirmByReload(request, () => this.contact(kind, value) === undefined);
  }

  /** Sends a one-time code to a new contact. The user proves with this code that the contact is theirs. */
  async sendCode(kind: ContactKind, value: string): Done {
    const { url, body, options } = this.codeCall(kind, value);
    const answer = requireNotRefused(await this.api.postData<IdentityResponse>(url, body, options));
    return answer && this.changed(true);
  }

  checkCode(kind: ContactKind, value: string, code: string): Done {
    const { url, body, options } = this.codeCall(kind, value, code);
    const request: Answer = this.api.putData(url, body, options);
    return this.confirmByReload(request, () => this.isVerified(kind, value));
  }

  /**
   * Asks the back end to let the user sign in with this contact, which a first code has verified. The back end then
   * sends a second code, and chooses the contact that receives it.
   */
  async requestSignInName(kind: ContactKind, value: string): Promise<CodeDestination | undefined> {
    const answer = requireNotRefused(await this.changeSignInName({ [kind]: value }));
    return answer && this.changed(answer.body ?? {});
  }

  /**
   * Sends the one-time code that the user received after `requestSignInName`. If it is right, they can sign in with the
   * contact `value` from then on.
   */
  confirmSignInName(kind: ContactKind, value: string, code: string): Done {
    const request = this.changeSignInName({ [kind]: value, code });
    return this.confirmByReload(request, () => this.user[kind] === this.listed(kind, value));
  }

  /** Loads the user's data again, because even an unfinished change may have added or verified a contact. */
  private changed<T>(answer: T): T {
    void this.users.fetchUserInfo();
    return answer;
  }

  isVerified(kind: ContactKind, value: string): boolean {
    return this.contact(kind, value)?.isVerified === true;
  }

  private contact(kind: ContactKind, value: string): Contact | undefined {
    const listed = this.listed(kind, value);
    return contactsOf(this.user).find((contact) => contact.value === listed);
  }

  /**
   * Returns a phone number or e-mail address as the back end lists it. Phone numbers are listed with their dialling
   * prefix, although the app sends them without it.
   */
  private listed(kind: ContactKind, value: string): string {
    return kind === 'phone' ? this.country.prependCountryCode(value) : value;
  }

  private changeSignInName(alternateUsername: Record<string, string>): Answer<CodeDestination> {
    return this.patch({ alternateUsername, appCountry: this.appCountry.toUpperCase() });
  }

  private patch<Body>(change: object, errorEvent?: string): Answer<Body> {
    const { trace } = this;
    const options = { errorEvent, endpointLabel: '{IDENTITY_SERVER_URL}/users/me', mayBeEmpty: true };
    return this.api.patchData(this.meApiUrl, { ...change, trace }, options);
  }

  private codeCall(kind: ContactKind, value: string, code?: string) {
    const { trace } = this;
    const list = `${kind}s`;
    return {
      url: this.api.identityServer + address`/users/${userUUID.get() ?? ''}/contact-mediums/${list}`,
      body: { country: this.appCountry.toUpperCase(), trace, ...(code && { code }), [kind]: value },
      options: { endpointLabel: `{IDENTITY_SERVER_URL}/users/{uuid}/contact-mediums/${list}`, mayBeEmpty: true },
    };
  }

  /**
   * Returns whether a change was made. If the back end's answer doesn't say so, loads the user's data again and looks
   * for the change.
   */
  private confirmByReload(request: Answer, isMade: () => boolean): Done {
    return confirmChange(request, async () => {
      const isKnown = await this.users.fetchUserInfo();
      return isKnown && isMade();
    });
  }

  private get user(): DigitalIdentity {
    return this.users.userInfo()?.digitalIdentity ?? {};
  }

  private get appCountry(): string {
    return this.user.appCountry || this.settings.countryCode;
  }

  private get trace(): object {
    const { creationChannel, creationChannelType } = this.user.trace ?? {};
    if (!creationChannel || !creationChannelType) return this.device.getTraceObject(this.meApiUrl);
    return { creationChannel, creationChannelType };
  }
}

/** Returns the part of a request that adds or removes a phone number or e-mail address of the user. */
function entryOf(kind: ContactKind, value: string, isActive: boolean): ContactMedium {
  const lifecycle = { isActive };
  return kind === 'phone' ? { phoneList: [{ phone: value, lifecycle }] } : { emailList: [{ email: value, lifecycle }] };
}
