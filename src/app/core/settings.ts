import { InjectionToken } from '@angular/core';
import type { CountryCode } from './names/countries';

/** Setting that is "true" for on or "false" for off. An empty text stands for the default of the setting. */
type Switch = 'true' | 'false' | '';

/**
 * Settings of a deployment. The app reads them from `settings.json` at the start. On the web this file is public, so it
 * must not contain secrets. An outside service is off if its settings are empty.
 */
export interface Settings {
  /** Country that this deployment serves. It decides the back end, the texts and the rules. */
  countryCode: CountryCode;
  appVersion: string;
  buildNumber: string;
  /**
   * Environment of the deployment. "prod" hides the build number in the menu and turns off the logs of the engagement
   * service.
   */
  releaseEnv: string;
  /** "true" for the web build, "false" for a device build. */
  isBrowserBuild: Switch;
  platformBuild: 'web' | 'android' | 'ios';
  /** "true" shows the address of an outside page before it opens, and a test button on the sign-in page. */
  debugLogs: Switch;

  // Back ends. Their addresses may be relative to the address of the site.
  /**
   * Address of the server that has the PDF and XML files of bills. In all countries except Colombia and Guatemala, it
   * is also the app back end.
   */
  unaraServerUrl: string;
  /** Address of the app back end in Colombia and Guatemala. */
  legacyServerUrl: string;
  /** Address of the older content back end, which sells additional internet packages. */
  cmsServerUrl: string;
  /** Address of the identity back end, which signs users in and stores their data. */
  identityServerUrl: string;
  /** Address of the header-enrichment host, which tells from which line a request on the mobile network comes. */
  heServerUrl: string;
  /** Server that tells a device on the operator's mobile network which line it uses. */
  diagnosticsServerUrl: string;
  /** Key that requests to the identity back end contain. */
  identityApiKey: string;
  /** Key that device builds send to the header-enrichment host. */
  contentApiKey: string;
  /**
   * "true" adds an id to each request that pays or creates an order, so that the back end can recognise repetitions.
   * The back end must accept the header first: see docs/repeated-payments.md.
   */
  sendIdempotencyKeys: Switch;
  /**
   * Id with which the web build asks the header-enrichment host for the user's line. The host then opens
   * `heRedirectUrl`.
   */
  heClientId: string;
  heRedirectUrl: string;

  // Sign-in
  /** "true" signs users in on Auth0's pages instead of the app's sign-in pages. */
  auth0Enabled: Switch;
  /** "true" uses Auth0 for the sign-in by header enrichment. */
  heAuth0Enabled: Switch;
  /** Host of the Auth0 tenant. The sandbox has a complete address instead, because it doesn't use HTTPS. */
  AUTH0_DOMAIN: string;
  AUTH0_CLIENT_ID: string;
  /** Secret of the Auth0 client, only for device builds. Empty on the web, where the settings are public. */
  AUTH0_CLIENT_SECRET: string;
  /** Id of the app in the app store of its platform. */
  PACKAGE_ID: string;
  /** First segment of the path in the address by which Auth0 returns to a device build, such as "capacitor". */
  auth0CallbackPath: string;
  /** Minutes in the background after which the device lock asks for biometrics again. */
  inactivityMinutes: string;

  /** "false" hides the buttons for signing in with Google and Facebook. Only device builds have them. */
  enableSocialLogin: Switch;
  /** Id that Google has assigned to the app's web client, for signing in with Google. */
  googleWebClientId: string;
  /** Id that Google has assigned to the app's iOS client, for signing in with Google. */
  googleIosClientId: string;
  facebookAppId: string;
  facebookClientToken: string;
  /**
   * Pages of Google and Facebook. Before a user signs in there, the app requests the page to find out whether their
   * mobile plan lets them reach it.
   */
  googleSiteUrl: string;
  facebookSiteUrl: string;

  // Features
  /**
   * "true" shows a web component of the operator (`wc-bits-landing`) in place of the buttons on the web build's first
   * page.
   */
  landingPage: Switch;
  /** Origins of the pages that the web component `wc-bits-landing` may open. */
  allowedLandingOrigins: readonly string[];
  /**
   * "true" turns on features that were built for prepaid lines, such as the purchases page that covers the tabs on
   * phones, top-ups with printed cards, and loans for customers whose balance is too small.
   */
  enablePrepaidSetting: Switch;
  /** "true" enables the survey plugin of device builds. */
  medalliaSdkEnabled: Switch;
  /** "false" hides the menu entry that opens the list of users with access to a business account. */
  enableUserRoles: Switch;

  // Outside pages and services
  termsUrl: string;
  /** Address of the privacy policy, to which users in Colombia agree when they sign up. */
  dataPrivacyUrl: string;
  /** Address of the page with the legal terms of the biometric sign-in. */
  biometricsTermsUrl: string;
  /** The operator's web site. The header links to it on desktops. */
  portalUrl: string;
  /** Page on which the operator sells new lines. */
  newMobileServiceUrl: string;
  /** The operator's shop, which opens with the user signed in. */
  selfLoginBaseUrl: string;
  /** Salt for the signature in the address of the operator's shop. */
  selfLoginSalt: string;
  /** Viewer that shows PDF files in device builds. */
  documentViewerUrl: string;
  /** Page that shows the card processor's form in device builds. */
  bancardPageUrl: string;
  /** Origins whose messages are accepted as results of the card processor. */
  PROCESSOR_ORIGINS: readonly string[];
  /** Origins from which the payment gateway's script for recognising devices may be loaded. */
  allowedScriptOrigins: readonly string[];
  /**
   * Origins from which scripts of remote components may be loaded. These scripts can read tokens and typed card data,
   * so the origins must be as trustworthy as the app itself. If the list is empty, no such script is loaded.
   */
  webComponentScriptOrigins: readonly string[];
  /** Script with the remote components in which the operator presents its premium services. */
  premiumWebComponentScriptUrl: string;
  /**
   * Script with the remote component that links an identity document to the user. If it is empty, a sign-up ends on the
   * list of accounts.
   */
  documentWebComponentScriptUrl: string;
  /**
   * Script that loads the FaceTec SDK for scans of faces and documents in the web build (see
   * `platform/face-tec-sdk.ts`). Device builds include the SDK.
   */
  faceTecScriptUrl: string;
  /** Script with the components of the notification centre. */
  notificationsWebComponentScriptUrl: string;
  /** Pages in app stores that `update.html` may open. Only a link that equals one of these addresses is accepted. */
  allowedStoreLinks: readonly string[];
  segmentWriteKey: string;
  brazeApiKey: string;
  BRAZE_SDK_ENDPOINT: string;
  /** Account for New Relic's browser monitoring. If it is empty, the monitoring isn't loaded. */
  newRelicAccountId: string;
  newRelicApplicationId: string;
  newRelicLicenseKey: string;
  /** Host that receives New Relic's reports. It depends on the region, such as "bam.nr-data.net". */
  newRelicBeacon: string;
  zendeskKey: string;
  zendeskScriptUrl: string;
  /** Script of the survey service in the web build. */
  medalliaScriptUrl: string;
  medalliaAndroidKey: string;
  medalliaIosKey: string;
  /** Ids of the survey that opens when the user asks for one, for each platform. */
  medalliaWebFormId: string;
  medalliaAndroidFormId: string;
  medalliaIosFormId: string;
}

export const SETTINGS = new InjectionToken<Settings>('settings');

const addresses = [
  'unaraServerUrl',
  'legacyServerUrl',
  'cmsServerUrl',
  'identityServerUrl',
  'heServerUrl',
  'heRedirectUrl',
  'diagnosticsServerUrl',
  'googleSiteUrl',
  'facebookSiteUrl',
  'termsUrl',
  'biometricsTermsUrl',
  'dataPrivacyUrl',
  'portalUrl',
  'newMobileServiceUrl',
  'selfLoginBaseUrl',
  'bancardPageUrl',
  'premiumWebComponentScriptUrl',
  'documentWebComponentScriptUrl',
  'faceTecScriptUrl',
  'notificationsWebComponentScriptUrl',
] as const satisfies readonly (keyof Settings)[];

/** Returns the address of the Auth0 tenant. Empty in countries without one. */
export function auth0Address({ AUTH0_DOMAIN }: Settings): string {
  return !AUTH0_DOMAIN || AUTH0_DOMAIN.includes('://') ? AUTH0_DOMAIN : `https://${AUTH0_DOMAIN}`;
}

/** Returns the address by which Auth0 returns to a device build. Deep links use another scheme. */
export function auth0ReturnAddress({ AUTH0_DOMAIN, PACKAGE_ID, auth0CallbackPath }: Settings): string {
  const app = PACKAGE_ID.toLowerCase();
  return `${app}://${AUTH0_DOMAIN.replace(/^.*:\/\//, '')}/${auth0CallbackPath}/${app}/callback`;
}

/** Makes relative addresses absolute: "/backend/unara" becomes an address of the site's own origin. */
export function withAbsoluteAddresses(settings: Settings, base: string): Settings {
  const absolute = { ...settings };
  for (const name of addresses) {
    if (settings[name]) absolute[name] = new URL(settings[name], base).href.replace(/\/$/, '');
  }
  return absolute;
}
