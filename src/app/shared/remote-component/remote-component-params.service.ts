import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AccountsService } from '@core/accounts/accounts.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { countryRules } from '@core/names/countries';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { DataService } from '@core/state/data.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { SETTINGS } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';
import { type ComponentFamily, DOCUMENT_COMPONENT, type RemoteComponent } from './remote-component';

export type ComponentParams = Readonly<Record<string, unknown>>;

/**
 * Creates the data that remote components receive from the app. Additional data from a page can't replace the app's
 * values.
 */
@Injectable({ providedIn: 'root' })
export class RemoteComponentParamsService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly liveTokens = inject(LiveTokensService);
  private readonly data = inject(DataService);
  private readonly device = inject(DeviceIdentityService);
  private readonly router = inject(Router);
  private readonly settings = inject(SETTINGS);

  /**
   * Returns the data for a remote component as a property of its element. `family`, the kind of component, decides
   * which data these are, and the name of the property.
   */
  propertiesOf(
    family: ComponentFamily,
    component: RemoteComponent,
    added: ComponentParams,
    mayRenew: boolean,
  ): ComponentParams {
    if (family === 'premium') return { data: JSON.stringify(this.getPremiumParams(added)) };
    if (family === 'notifications') return { wcData: this.getNotificationsParams() };
    return { wcData: this.getParams(component, added, mayRenew) };
  }

  /**
   * Returns the data for a remote component. If `mayRenew` is true, the refresh token is included. Pass true only if
   * the app itself or the account's template named the element and its script.
   */
  private getParams(component: RemoteComponent, added: ComponentParams, mayRenew: boolean): ComponentParams {
    const isDocument = component.tagHtml.toLowerCase() === DOCUMENT_COMPONENT;
    const own = isDocument ? this.ofDocument(component, mayRenew) : this.ofAccount();
    return { ...added, tagHtml: component.tagHtml, ...own };
  }

  /** Returns the data with which the notifications component loads the user's messages from the engagement service. */
  private getNotificationsParams(): ComponentParams {
    const { BRAZE_SDK_ENDPOINT, brazeApiKey, countryCode } = this.settings;
    return { urlBase: BRAZE_SDK_ENDPOINT, apiKey: brazeApiKey, userUUID: userUUID.get(), countryCode };
  }

  private getPremiumParams(added: ComponentParams): ComponentParams {
    const account = this.data.selectedAccount();
    const businessUnit = this.accounts.selectedAccountType() ?? 'home';
    const { areSubscribers } = countryRules[this.settings.countryCode].homes;
    const isSubscriber = account?.businessUnit === 'home' && areSubscribers;
    const route = this.router.url.split('?')[0];
    return {
      ...added,
      baseUrl: this.api.appServer,
      id: isSubscriber ? account.primarySubscriberId : this.accounts.selectedAccountNumber(),
      idType: idTypeOf(businessUnit),
      businessUnit,
      routeBase: `${route}/premium`,
      route,
      refresh: Date.now(),
    };
  }

  private ofAccount(): ComponentParams {
    const businessUnit = this.accounts.selectedAccountType() ?? 'home';
    return {
      id: this.accounts.selectedAccountNumber(),
      idType: idTypeOf(businessUnit),
      businessUnit,
      countryCode: this.settings.countryCode,
      platform: this.settings.platformBuild,
      billingType: this.accounts.planKindForTemplate(),
      urlBase: this.api.appServer,
    };
  }

  private ofDocument({ showSkip, isAutoLink, isEmptyState }: RemoteComponent, mayRenew: boolean): ComponentParams {
    const { creationChannel: channel, creationChannelType: channelType } = this.device.getTraceObject();
    const refreshToken = mayRenew ? this.liveTokens.refreshToken() : undefined;
    return {
      uuid: userUUID.get(),
      platform: this.settings.platformBuild,
      ...(refreshToken && { refreshToken }),
      channelType,
      channel,
      showSkip: showSkip ?? false,
      isAutoLink: isAutoLink ?? false,
      isEmptyState: isEmptyState ?? false,
    };
  }
}

const idTypeOf = (businessUnit: 'home' | 'mobile') => (businessUnit === 'home' ? 'billingaccounts' : 'subscribers');
