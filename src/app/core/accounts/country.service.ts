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

/** Rules, currency and phone number format of the country that this deployment serves. */
@Injectable({ providedIn: 'root' })
export class CountryService {
  private readonly dataService = inject(DataService);
  private readonly accounts = inject(AccountsService);
  readonly countryCode = inject(SETTINGS).countryCode;
  readonly rules = countryRules[this.countryCode];

  /** Returns the currency of payments. In Colombia this is the dollar, or the peso if `inDollars` is false. */
  getCurrencyCode(inDollars = true): string | undefined {
    return this.countryCode === 'CO' && !inDollars ? 'COP' : this.rules.currency;
  }

  /**
   * Returns the currency of the price in `prices` that equals `amount`. If there is none, returns the country's
   * currency.
   */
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

  /** Adds the dialling prefix to a typed number. `country` is the app's country by default. */
  prependCountryCode(number: string, country: CountryCode = this.countryCode): string {
    return number && DiallingCode[country] + withoutDiallingCode(withoutZero(number, country), country);
  }

  /** Returns a number without its dialling prefix. */
  getClippedAccountNum(number: string): string;
  getClippedAccountNum(number: string | undefined): string | undefined;
  getClippedAccountNum(number: string | undefined): string | undefined {
    if (!number || this.isHomeAccountId(number)) return number;
    return withoutDiallingCode(number, this.countryCode);
  }

  /** Returns a number with its dialling prefix. By default the number of the selected account. */
  getDestinationAccountNumber(number = this.accounts.selectedAccountNumber()): string {
    return this.isHomeAccountId(number) ? number : withDiallingCode(number, this.countryCode);
  }

  /**
   * Returns the plan id for analytics events about offers: the number of a line, or the id of a home account. In
   * countries with two back ends, the number has its dialling prefix.
   */
  planIdOf({ msisdn, homeid }: Partial<UserAccount> = {}): string | null | undefined {
    if (!msisdn) return homeid;
    return this.rules.unified ? msisdn : this.getDestinationAccountNumber(msisdn);
  }

  /** Returns "Self" if a purchase is for the selected line, otherwise "Other". Analytics events contain this word. */
  getDestinationObjDetails(number: string): 'Self' | 'Other' {
    return this.getDestinationAccountNumber(number) === this.getDestinationAccountNumber() ? 'Self' : 'Other';
  }

  getNumberList(phone: string): string {
    return nationalDigits(phone, this.countryCode);
  }

  /**
   * Returns a typed phone number in the format that requests use: a complete number loses the leading zero that people
   * in some countries write.
   */
  getCurrentPhoneNumber(number: string, country: CountryCode = this.countryCode): string {
    return number.length === countryRules[country].phoneLength[1] ? withoutZero(number, country) : number;
  }

  /** Returns a phone number in international form. If it is missing, uses the number of the user's first account. */
  getPhone(phone: string | undefined): string | undefined {
    const number = phone || this.dataService.accountList()?.[0]?.msisdn;
    return number ? `+${number}` : undefined;
  }

  /** Tells whether a number is an id of the selected home account. Such ids can look like phone numbers. */
  private isHomeAccountId(number: string): boolean {
    const account = this.dataService.selectedAccount();
    return (
      this.accounts.selectedAccountType() === 'home' &&
      (number === account?.billingAccountId || number === account?.primarySubscriberId)
    );
  }
}
