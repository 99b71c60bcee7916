import { InjectionToken } from '@angular/core';
import type { CountryCode } from './names/countries';

/** A switch is on only when it is the text "true". */
type Switch = 'true' | 'false' | '';

/**
 * What a deployment decides, read once at start from `settings.json`: one flat JSON object.
 * On the web that file is public: it holds no secret. Empty texts switch an outside service off.
 */
export interface Settings {
  /** The country that this deployment serves; decides back end, texts and rules. */
  countryCode: CountryCode;
  appVersion: string;
  buildNumber: string;
  /** "prod" silences the outside packages' own logging. */
  releaseEnv: string;
  /** "true" for the web build, else the app runs as a device build. */
  isBrowserBuild: Switch;
  /** "web", "android" or "ios". */
  platformBuild: 'web' | 'android' | 'ios';
  /** "true" shows outside addresses before a device opens them. */
  debugLogs: Switch;

  // Back ends. An address may be relative to the page; it is made absolute when the settings are read.
  /** Versioned app back end of the unified-platform countries; also serves files in every country. */
  unaraServerUrl: string;
  /** Versioned app back end of Colombia and Guatemala. */
  legacyServerUrl: string;
  /** Content back end. */
  cmsServerUrl: string;
  identityServerUrl: string;
  heServerUrl: string;
  /** The operator's subscriber diagnostics, asked by devices on the mobile network. */
  diagnosticsServerUrl: string;
  identityApiKey: string;
  contentApiKey: string;
  /**
   * "true" gives each request that pays or makes an order an id, by which a back end knows it again and carries it out
   * once (see docs/repeated-payments.md). Only for back ends that take the header.
   */
  sendIdempotencyKeys: Switch;
  heClientId: string;
  heRedirectUrl: string;

  // Sign-in
  auth0Enabled: Switch;
  heAuth0Enabled: Switch;
  /** The tenant's host; or its address, where that is no HTTPS one (the sandbox's). See `auth0Address`. */
  AUTH0_DOMAIN: string;
  AUTH0_CLIENT_ID: string;
  /** Device builds only; a web deployment leaves it empty. */
  AUTH0_CLIENT_SECRET: string;
  PACKAGE_ID: string;
  /** The word that the Auth0 device client puts into its callback addresses ("capacitor", for example). */
  auth0CallbackPath: string;
  /** Minutes in the background after which a device asks for biometrics again. */
  inactivityMinutes: string;

  /** "false" hides the buttons of Google and Facebook. The web build has no library of theirs. */
  enableSocialLogin: Switch;
  /** The app's web client at Google. */
  googleWebClientId: string;
  /** Its iOS client there. */
  googleIosClientId: string;
  facebookAppId: string;
  facebookClientToken: string;
  /** A page of each provider, by which a device sees whether the user's plan reaches it. */
  googleSiteUrl: string;
  facebookSiteUrl: string;

  // Features
  /** "true" gives the first page to the operator's landing component, once its script has defined it. */
  landingPage: Switch;
  /** Origins to which that component may lead. */
  allowedLandingOrigins: readonly string[];
  enablePrepaidSetting: Switch;
  medalliaSdkEnabled: Switch;
  /** "false" takes the users of a business out of the menu. */
  enableUserRoles: Switch;

  // Outside pages and services
  termsUrl: string;
  /** How personal data are treated; Colombia's users agree to it. */
  dataPrivacyUrl: string;
  /** What the user agrees to with biometric access. */
  biometricsTermsUrl: string;
  /** The operator's own site, to which the desktop header leads back. */
  portalUrl: string;
  /** Where the operator sells new lines. */
  newMobileServiceUrl: string;
  selfLoginBaseUrl: string;
  selfLoginSalt: string;
  /** Address of the document viewer that devices open PDF addresses with. */
  documentViewerUrl: string;
  bancardPageUrl: string;
  /** Origins from which the card processor's page may report a result. */
  PROCESSOR_ORIGINS: readonly string[];
  /** Origins from which a payment gateway's device-fingerprint script may be loaded. */
  allowedScriptOrigins: readonly string[];
  /**
   * Origins from which scripts of remote web components may be loaded. They are trusted like the app itself: such a
   * script can read tokens, and cards that are typed after it. Empty: none is.
   */
  webComponentScriptOrigins: readonly string[];
  /** The script of the premium services' components. */
  premiumWebComponentScriptUrl: string;
  /** The script of the component that associates identity documents. Empty: a sign-up ends on the list of services. */
  documentWebComponentScriptUrl: string;
  /**
   * On the web: brings the kit that scans faces and documents, with its licence (see `platform/face-tec-sdk.ts`). Device
   * packages have it in them.
   */
  faceTecScriptUrl: string;
  /** The script of the notification centre. */
  notificationsWebComponentScriptUrl: string;
  /** Store pages to which the package's update page may send a visitor, each written exactly as it is asked for. */
  allowedStoreLinks: readonly string[];
  segmentWriteKey: string;
  brazeApiKey: string;
  BRAZE_SDK_ENDPOINT: string;
  /** New Relic's browser monitoring; what its console lists for the app. Without an account nothing is loaded. */
  newRelicAccountId: string;
  newRelicApplicationId: string;
  newRelicLicenseKey: string;
  /** The host that takes the reports: "bam.nr-data.net", or that of another region. */
  newRelicBeacon: string;
  zendeskKey: string;
  zendeskScriptUrl: string;
  /** The survey service's script for the web build. */
  medalliaScriptUrl: string;
  medalliaAndroidKey: string;
  medalliaIosKey: string;
  /** The survey that the app's own link opens, on each platform. */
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

/** Where the Auth0 tenant stands; the empty text in countries without one. */
export function auth0Address({ AUTH0_DOMAIN }: Settings): string {
  return !AUTH0_DOMAIN || AUTH0_DOMAIN.includes('://') ? AUTH0_DOMAIN : `https://${AUTH0_DOMAIN}`;
}

/** With which Auth0's pages call the app back on devices. No link of the app has this scheme. */
export function auth0ReturnAddress({ AUTH0_DOMAIN, PACKAGE_ID, auth0CallbackPath }: Settings): string {
  const app = PACKAGE_ID.toLowerCase();
  return `${app}://${AUTH0_DOMAIN.replace(/^.*:\/\//, '')}/${auth0CallbackPath}/${app}/callback`;
}

/** Lets one file serve any host and port: "/backend/unara" becomes an address of the page's own origin. */
export function withAbsoluteAddresses(settings: Settings, base: string): Settings {
  const absolute = { ...settings };
  for (const name of addresses) {
    if (settings[name]) absolute[name] = new URL(settings[name], base).href.replace(/\/$/, '');
  }
  return absolute;
}
