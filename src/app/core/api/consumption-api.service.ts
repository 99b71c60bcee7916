import { Injectable, inject } from '@angular/core';
import { isHomeAccountCheck } from '../accounts/account-rules';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import type { AccountType } from '../names/accounts';
import { countryRules } from '../names/countries';
import type { CurrentBill, InvoiceHistory } from '../records/billing';
import type {
  CoreBalances,
  DataBuckets,
  DataTransparency,
  HomeProducts,
  HomeWifi,
  InternetUsage,
  LendingBalance,
  Measure,
  MobilePlan,
  UsageBalances,
  UsageDetails,
  UsageKind,
} from '../records/consumption';
import { DataService } from '../state/data.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { address, withQuery } from './address';
import { CallOptions, KeldaApiService } from './kelda-api.service';

/** Milliseconds for which the answer to `preloadBalance` may be used. After that, the balance is requested again. */
const PRELOADED_BALANCE_LIFETIME = 5000;

/** Loads balances, usage, plan and bills of the selected account. */
@Injectable({ providedIn: 'root' })
export class ConsumptionApiService {
  private readonly api = inject(KeldaApiService);
  private readonly settings = inject(SETTINGS);
  private readonly rules = countryRules[this.settings.countryCode];
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly preloadedBalance = inject(SessionState).value<{
    line: string;
    at: number;
    answer: Promise<CoreBalances | undefined>;
  }>();

  /**
   * Requests the main balance before its widget is created, because on cheap phones the page takes longer to draw than
   * the back end to answer.
   */
  preloadBalance(): void {
    const answer = this.getCoreBlanceForUnaraCountry();
    // Don't handle a failed request for the balance here: the balance widget receives the same promise and shows the
    // error.
    answer.catch(() => undefined);
    this.preloadedBalance.set({ line: this.accounts.selectedAccountNumber(), at: Date.now(), answer });
  }

  /**
   * Loads the main balance. With `forPayment`, the answer also contains the part of it that can be used for payments.
   * Undefined for a home account.
   */
  async getCoreBlanceForUnaraCountry(forPayment = false): Promise<CoreBalances | undefined> {
    if (isHomeAccountCheck(this.data.selectedAccount())) return undefined;
    const path = withQuery(this.line('balances'), { coreBalancePayment: forPayment || undefined, _format: 'json' });
    const usesPaymentBalance = forPayment && this.settings.countryCode !== 'SV';
    const line = this.accounts.selectedAccountNumber();
    const ahead = this.preloadedBalance();
    if (ahead && !forPayment) {
      this.preloadedBalance.set(undefined);
      if (ahead.line === line && Date.now() - ahead.at < PRELOADED_BALANCE_LIFETIME) return ahead.answer;
    }
    const answer = await this.read<CoreBalances>(path, { report: false });
    const { data } = answer ?? {};
    if (answer) this.publishBalance(line, usesPaymentBalance ? data?.coreBalancePayment : data?.coreBalance);
    return answer;
  }

  /** Loads the main balance in Colombia and Guatemala. */
  async getHybridAccountBalance(): Promise<CoreBalances | undefined> {
    const line = this.accounts.selectedAccountNumber();
    const path = this.line('balances') + '?_format=json';
    const answer = await this.read<CoreBalances>(path, {
      errorEvent: 'upselling_balances',
      endpointLabel: '{url}/api/v2.0/mobile/upselling/subscribers/{accountNumber}/balances?_format=json',
    });
    if (answer) this.publishBalance(line, answer.data?.coreBalance);
    return answer;
  }

  getCoreBlanceDetailForUnara(): Promise<DataBuckets | undefined> {
    return this.read(this.line('balances/datadetail') + '?_format=json', { report: false });
  }

  getMinutesAndMessagesData(kind: UsageKind | ''): Promise<UsageBalances | undefined> {
    const path = this.line(kind === 'callData' ? 'balance/voice' : 'balance/sms') + '?_format=json';
    const endpointLabel = this.api.appServer + path;
    return this.read(path, { errorEvent: 'upselling_balances', endpointLabel });
  }

  getInternetUsageForUnara(): Promise<InternetUsage | undefined> {
    return this.read(this.line('balances/data') + '?_format=json', {
      errorEvent: 'internet_usage',
      endpointLabel:
        '{this.getServerURL(true)}/api/v2.0/mobile/upselling/subscribers/{accountNumber}/balances/data?_format=json',
    });
  }

  /** Loads how much data of the line's packages each app has used. */
  getDataTransparency(): Promise<DataTransparency | undefined> {
    const path = '/balances/datatransparency?_format=json';
    const endpointLabel = `{this.getServerURL(true)}/api/v2.0/mobile/billing/subscribers/{accountNumber}${path}`;
    return this.read(this.billing() + path, { errorEvent: 'internet-details', endpointLabel });
  }

  /** Loads a list of the latest calls or messages of the line. */
  getUsageDetails(kind: UsageKind): Promise<UsageDetails | undefined> {
    const [page, errorEvent] =
      kind === 'callData' ? ['calldetails', 'call_balance_failed'] : ['smsdetails', 'sms_balance_failed'];
    const path = `/${page}?_format=json`;
    const endpointLabel = `{baseUrl}/api/v2.0/mobile/billing/subscribers/{accountNumber}${path}`;
    return this.read(this.billing() + path, { errorEvent, endpointLabel });
  }

  getUnaraDebtLoan(): Promise<LendingBalance | undefined> {
    const number = this.accounts.selectedAccountNumber();
    const path = address`/api/v2.0/mobile/lending/subscribers/${number}/balance?_format=json`;
    return this.read(path, { errorEvent: 'loan-details' });
  }

  /** Loads data about the home's Wi-Fi. `anonId` is the user's anonymous id in analytics. */
  getWifi360Data(anonId = ''): Promise<HomeWifi | undefined> {
    const holder = this.rules.homes.areSubscribers ? 'subscribers' : 'billingaccounts';
    const id = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const path = address`/api/v2.0/home/${holder}/${id}/wifi?anonId=${anonId}&_format=json`;
    const endpointLabel =
      '{serverUrl}/api/v2.0/home/{subscriberInfo}/\n    {accountNumber}/wifi?anonId={ANONYMOUS_ID}&_format=json';
    return this.read(path, { endpointLabel });
  }

  getMyPlanDataUnaraMobile(): Promise<MobilePlan | undefined> {
    const number = this.accounts.selectedAccountNumber();
    return this.read(address`/api/v2.0/mobile/plans/subscribers/${number}/current?_format=json`, { report: false });
  }

  /** Loads the products and devices of a home account. */
  getMyPlanDataForUnara(): Promise<HomeProducts | undefined> {
    const holder = this.holderOf(this.accounts.selectedAccountType());
    const id = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    return this.read(address`/api/v2.0/home/services/${holder}/${id}/products?_format=json`, {
      errorEvent: 'products',
      endpointLabel: '{DRUPAL_SERVER_URL}/api/v2.0/home/services/{billingType}/{accountNumber}/products?_format=json',
    });
  }

  /** Loads the current bill. `id` is the result of `getSubscriberId`. */
  getDebtConsultationInvoice(type: AccountType, id: string): Promise<CurrentBill | undefined> {
    return this.read(address`/api/v2.0/${type}/billing/${this.holderOf(type)}/${id}/balance?_format=json`, {
      errorEvent: 'billing_data',
      endpointLabel:
        '{this.getServerURL(true)}/api/v2.0/{accountType}/billing/{billingType}/{accountNumber}/balance?_format=json',
    });
  }

  /** Loads all invoices of the account. */
  getBillingAccountHistory(): Promise<InvoiceHistory | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const holder = this.accounts.getSubscriptionType();
    const id = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const resource = this.rules.invoicesListFiles ? 'historyinvoices' : 'invoices';
    const path = address`/api/v2.0/${type}/billing/${holder}/${id}/${resource}?_format=json`;
    return this.read(path, { endpointLabel: this.api.appServer + path });
  }

  private read<T>(path: string, options: CallOptions): Promise<T | undefined> {
    return this.api.getData(this.api.appServer + path, options);
  }

  private line(what: string): string {
    return address`/api/v2.0/mobile/upselling/subscribers/${this.accounts.selectedAccountNumber()}/` + what;
  }

  private billing(): string {
    return address`/api/v2.0/mobile/billing/subscribers/${this.accounts.selectedAccountNumber()}`;
  }

  /**
   * Returns the path segment before the account's id. Only for endpoints that don't accept the segment "uuid": the
   * others use `getSubscriptionType`.
   */
  private holderOf(type: AccountType | undefined): 'subscribers' | 'billingaccounts' {
    return type === 'mobile' || this.rules.homes.areSubscribers ? 'subscribers' : 'billingaccounts';
  }

  /** Publishes the balance for screens and analytics, unless the user has switched to another line meanwhile. */
  private publishBalance(line: string, balance: Measure | null | undefined): void {
    if (line !== this.accounts.selectedAccountNumber()) return;
    this.dataEvents.setDataEvent('coreBalanceData', balance?.formattedValue ?? null);
    this.dataEvents.setDataEvent('coreBalanceDataSegment', balance?.value ?? null);
  }
}
