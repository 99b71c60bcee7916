import { Injectable, inject } from '@angular/core';
import { ContentCard, EngagementSdk, EngagementProfile } from '@platform/external-sdks';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';

type Braze = typeof import('@braze/web-sdk');

declare global {
  interface Window {
    /** Engagement library. The scripts of remote components use this global variable. */
    appboy?: Braze;
  }
}

/**
 * Web library of the engagement service. The first `start` loads it, if the settings contain a key for it. Earlier
 * calls wait until then. The library stores its user in the browser, so this class first removes the user of an earlier
 * session.
 */
@Injectable({ providedIn: 'root' })
export class BrazeWeb implements EngagementSdk {
  private readonly settings = inject(SETTINGS);
  private open: () => void = () => undefined;
  private library = this.untilStart();
  private cardListener?: (cards: ContentCard[]) => void;

  async start(): Promise<void> {
    this.open();
    const braze = await this.ready();
    braze?.requestPushPermission();
    braze?.openSession();
  }

  async setProfile(profile: EngagementProfile): Promise<void> {
    const braze = await this.ready();
    braze?.changeUser(profile.userId);
    const user = braze?.getUser();
    if (!user) return;
    user.setEmail(profile.email ?? null);
    user.setFirstName(profile.firstName ?? null);
    user.setLastName(profile.lastName ?? null);
    user.setGender(profile.gender);
    user.setPhoneNumber(profile.phoneNumber ?? null);
    user.setCountry(profile.country);
    for (const [name, value] of Object.entries(profile.attributes)) user.setCustomUserAttribute(name, value ?? null);
  }

  async logEvent(name: string): Promise<void> {
    (await this.ready())?.logCustomEvent(name);
  }

  async refreshCards(listener: (cards: ContentCard[]) => void): Promise<void> {
    const braze = await this.ready();
    if (!this.cardListener)
      braze?.subscribeToContentCardsUpdates(({ cards }) => this.cardListener?.(cards as ContentCard[]));
    this.cardListener = listener;
    braze?.requestContentCardsRefresh();
  }

  async clearUser(): Promise<void> {
    this.library = this.untilStart();
    this.cardListener = undefined;
    window.appboy?.wipeData();
    window.appboy?.destroy();
  }

  private untilStart(): Promise<Braze | undefined> {
    if (!this.settings.brazeApiKey) return Promise.resolve(undefined);
    return new Promise<void>((resolve) => (this.open = resolve)).then(() => this.load());
  }

  /**
   * Waits for the library and returns it. Returns undefined if the session has ended meanwhile, because the data of the
   * waiting call must not reach the next user.
   */
  private async ready(): Promise<Braze | undefined> {
    const { library } = this;
    const braze = await library;
    return library === this.library ? braze : undefined;
  }

  private async load(): Promise<Braze | undefined> {
    const braze = await import('@braze/web-sdk').catch(() => undefined);
    const isReady = braze?.initialize(this.settings.brazeApiKey, {
      baseUrl: this.settings.BRAZE_SDK_ENDPOINT,
      enableLogging: this.settings.releaseEnv.toLowerCase() !== 'prod',
      doNotLoadFontAwesome: true,
      allowUserSuppliedJavascript: true,
      // Don't let the library register a service worker, because that would replace the app's service worker.
      manageServiceWorkerExternally: true,
    });
    if (!braze || !isReady) return undefined;
    // Delete the data of an earlier user. They are still stored if that user's session ended while the library was not
    // loaded.
    const known = braze.getUser()?.getUserId();
    if (known && known !== userUUID.get()) braze.wipeData();
    braze.automaticallyShowInAppMessages();
    return (window.appboy = braze);
  }
}
