import { Injectable, inject } from '@angular/core';
import { getAmountNumber } from '../format/amounts';
import { listOf } from '../format/values';
import { type CountryCode, DiallingCode, countryRules } from '../names/countries';
import type { UserAccount } from '../records/account';
import type { ListOf } from '../records/backend';
import type { Price } from '../records/offers';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { AccountsService } from './accounts.service';
import { nationalDigits, withDiallingCode, withoutDiallingCode, withoutZero } from './phone-numbers';

/** What follows from the country that this deployment serves: its platform, money, time and phone numbers. */
@Injectable({ providedIn: 'root' })
export class CountryService {
  private readonly dataService = inject(DataService);
  private readonly accounts = inject(AccountsService);
  readonly countryCode = inject(SETTINGS).countryCode;
  readonly rules = countryRules[this.countryCode];

  /** Colombian payments are made in dollars; its users' own currency is the peso. */
  getCurrencyCode(inDollars = true): string | undefined {
    return this.countryCode === 'CO' && !inDollars ? 'COP' : this.rules.currency;
  }

  /** The currency of the listed price that the amount names, else the country's. */
  getCurrencyForAmount(prices: unknown, amount: string | number | null | undefined): string | undefined {
    const listed = listOf(prices as ListOf<Price>);
    const wanted = getAmountNumber(amount);
    return listed.find((price) => Number(price.amount) === wanted)?.currencyId || this.getCurrencyCode();
  }

  getPhoneNumberMinLength(): number {
    return this.rules.phoneLength[0];
  }

  getPhoneNumberMaxLength(): number {
    return this.rules.phoneLength[1];
  }

  getCountryCodePrefix(): string {
    return DiallingCode[this.countryCode];
  }

  /** For a number as typed, of this or of a chosen country. */
  prependCountryCode(number: string, country: CountryCode = this.countryCode): string {
    return number && DiallingCode[country] + withoutDiallingCode(withoutZero(number, country), country);
  }

  /** The number without its dialling prefix. */
  getClippedAccountNum(number: string): string;
  getClippedAccountNum(number: string | undefined): string | undefined;
  getClippedAccountNum(number: string | undefined): string | undefined {
    if (!number || this.isHomeAccountId(number)) return number;
    return withoutDiallingCode(number, this.countryCode);
  }

  /** The number, or else the selected account's, with its dialling prefix. */
  getDestinationAccountNumber(number = this.accounts.selectedAccountNumber()): string {
    return this.isHomeAccountId(number) ? number : withDiallingCode(number, this.countryCode);
  }

  /** How offers name the plan to analytics: a line's number, on the older platforms with its prefix, or the home's. */
  planIdOf({ msisdn, homeid }: Partial<UserAccount> = {}): string | null | undefined {
    if (!msisdn) return homeid;
    return this.rules.unified ? msisdn : this.getDestinationAccountNumber(msisdn);
  }

  /** Whether a purchase is for the selected line, as analytics name it. */
  getDestinationObjDetails(number: string): 'Self' | 'Other' {
    return this.getDestinationAccountNumber(number) === this.getDestinationAccountNumber() ? 'Self' : 'Other';
  }

  getNumberList(phone: string): string {
    return nationalDigits(phone, this.countryCode);
  }

  /** What was typed as requests name it: a whole number loses the zero that people may write before it. */
  getCurrentPhoneNumber(number: string, country: CountryCode = this.countryCode): string {
    return number.length === countryRules[country].phoneLength[1] ? withoutZero(number, country) : number;
  }

  /** In international form; without a phone, that of the user's first account. */
  getPhone(phone: string | undefined): string | undefined {
    const number = phone || this.dataService.accountList()?.[0]?.msisdn;
    return number ? `+${number}` : undefined;
  }

  /** A billing account can look like a phone number. */
  private isHomeAccountId(number: string): boolean {
    const account = this.dataService.selectedAccount();
    return (
      this.accounts.selectedAccountType() === 'home' &&
      (number === account?.billingAccountId || number === account?.primarySubscriberId)
    );
  }
}
