import { Injectable, inject } from '@angular/core';
import { getBusinessUnit } from '../accounts/account-rules';
import { AccountsService } from '../accounts/accounts.service';
import { SegmentService } from '../analytics/segment.service';
import type { TabTemplate } from '../records/account';
import type { AppConfiguration } from '../records/app-configuration';
import type { ListOf } from '../records/backend';
import type { LoginTemplate } from '../records/login-template';
import { DataService } from '../state/data.service';
import { SETTINGS } from '../settings';
import { AppConfigurationService } from '../tabs/app-configuration.service';
import { address, withQuery } from './address';
import { KeldaApiService } from './kelda-api.service';

/**
 * Loads the configuration that the back end keeps for the app: feature flags, sign-in forms, account templates and
 * terms.
 */
@Injectable({ providedIn: 'root' })
export class ConfigurationApiService {
  private readonly api = inject(KeldaApiService);
  private readonly settings = inject(SETTINGS);
  private readonly configuration = inject(AppConfigurationService);
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);
  private readonly segment = inject(SegmentService);

  /** Loads the app's feature flags, version rules and maintenance message into `AppConfigurationService`. */
  async checkAppUpdateVersion(): Promise<AppConfiguration | undefined> {
    const path = withQuery('/api/app/configuration?_format=json', { timestamp: Date.now() });
    const answer = await this.api.getData<AppConfiguration>(this.api.appServer + path, {
      errorEvent: 'app_update',
      endpointLabel: '{this.getServerURL(true)}/api/app/configuration?_format=json&{timestamp}',
      withToken: false,
    });
    if (answer) this.configuration.configApiData.set(answer);
    return answer;
  }

  /** Loads the template of the sign-in pages: their forms and ways to sign in. */
  getLoginTemplateData(): Promise<LoginTemplate | undefined> {
    return this.api.getData(this.api.appServer + '/api/login/configuration', {
      errorEvent: 'get-login-template',
      endpointLabel: '{baseUrl}/api/login/configuration',
      withToken: false,
    });
  }

  /** Loads the template of the selected account: its tabs and their widgets. */
  getAccountTemplatesDataFromApi(): Promise<TabTemplate | undefined> {
    const unit = getBusinessUnit(this.data.selectedAccount());
    const kind = this.accounts.planKind() === 'home' ? 'billingaccounts' : 'subscribers';
    const path = address`/api/v2.0/${unit}/${kind}/${this.accounts.selectedAccountNumber()}/templates`;
    const query = {
      platform: this.settings.platformBuild,
      billingType: this.accounts.planKindForTemplate(),
      anonId: this.segment.getAnonymousId(),
      _format: 'json',
    };
    return this.api.getData(this.api.appServer + withQuery(path, query), {
      errorEvent: 'templates',
      endpointLabel:
        '{serverURL}/api/v2.0/{businessUnit}//{businessUnit}/{accountNumber}/templates' +
        '?platform={platform}&billingType={billingType}&anonId={ANONYMOUS_ID}&_format=json',
    });
  }

  /** Loads the terms and conditions: the `data` of the first entry is their text, as HTML. */
  getTermsConditions(): Promise<ListOf<{ data?: string | null }> | undefined> {
    const country = this.settings.countryCode;
    const path = `/api/tc_modal/modal/nojs/1/${country === 'GT' ? 4 : 3}?_format=json`;
    return this.api.getData(this.settings.cmsServerUrl + path, {
      errorEvent: 'terms_and_conditions',
      endpointLabel: ['CO', 'GT', 'NI'].includes(country) ? `{DRUPAL_SERVER_URL}${path}` : '',
    });
  }
}
