import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { SETTINGS } from '../settings';
import { AppStorageService } from '../storage/app-storage.service';
import { userUUID } from '../storage/stored-keys';
import { BrowserService } from './browser.service';

const SHOP = 'norvoShop';
const DAY = 24 * 60 * 60_000;

/** Opens the operator's shop with the user already signed in there. */
@Injectable({ providedIn: 'root' })
export class SelfLoginService {
  private readonly settings = inject(SETTINGS);
  private readonly accounts = inject(AccountsService);
  private readonly appStorage = inject(AppStorageService);
  private readonly browser = inject(BrowserService);

  /** Opens the page of the operator's shop at the path `redirect`. */
  async openNorvoSHAUrl(title: string, redirect: string): Promise<void> {
    await this.browser.openWhenCreated(() => this.addressFor(redirect), title);
  }

  /**
   * Returns the address that opens the shop with the user signed in. The shop expects unencoded values in the query,
   * except for the e-mail address.
   */
  async generateNorvoSelfLoginUrl(
    businessUnit: 'mobile' | 'home',
    accountID: string,
    redirect: string,
    email = '',
  ): Promise<string> {
    const exp = getExpirationDate();
    const sub = userUUID.get() ?? '';
    const signed = [businessUnit, accountID, exp, SHOP, email, sub, this.settings.selfLoginSalt].join('');
    const query =
      `businessUnit=${businessUnit}&accountID=${accountID}&hash=${await sha256(signed)}&appID=${SHOP}` +
      `&sub=${sub}&exp=${exp}&redirect=${redirect}`;
    return this.settings.selfLoginBaseUrl + query + (email && `&email=${encodeURIComponent(email)}`);
  }

  private async addressFor(redirect: string): Promise<string> {
    const email = await this.appStorage.getFromStorage('user_email');
    const businessUnit = this.accounts.selectedAccountType() === 'mobile' ? 'mobile' : 'home';
    return this.generateNorvoSelfLoginUrl(businessUnit, this.accounts.selectedAccountNumber(), redirect, email);
  }
}

function getExpirationDate(): string {
  return new Date(Date.now() + DAY).toISOString().replace(/\.\d+Z$/, 'Z');
}

async function sha256(text: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('');
}
