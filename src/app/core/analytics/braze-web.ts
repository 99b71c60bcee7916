import { Injectable, inject } from '@angular/core';
import { ContentCard, EngagementKit, EngagementProfile } from '@platform/outside-kits';
import { SETTINGS } from '../settings';

type Braze = typeof import('@braze/web-sdk');

declare global {
  interface Window {
    /** For the scripts of remote components. */
    appboy?: Braze;
  }
}

/**
 * The engagement service's web package. It loads at the first start, and not at all without a key;
 * what is asked of it until then waits.
 */
@Injectable({ providedIn: 'root' })
export class BrazeWeb implements EngagementKit {
  private readonly settings = inject(SETTINGS);
  private open: () => void = () => undefined;
  private readonly library = this.settings.brazeApiKey
    ? new Promise<void>((resolve) => (this.open = resolve)).then(() => this.load())
    : Promise.resolve(undefined);
  private cardListener?: (cards: ContentCard[]) => void;

  async start(): Promise<void> {
    this.open();
    const braze = await this.library;
    braze?.requestPushPermission();
    braze?.openSession();
  }

  async setProfile(profile: EngagementProfile): Promise<void> {
    const braze = await this.library;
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
    (await this.library)?.logCustomEvent(name);
  }

  async refreshCards(listener: (cards: ContentCard[]) => void): Promise<void> {
    const braze = await this.library;
    if (!this.cardListener)
      braze?.subscribeToContentCardsUpdates(({ cards }) => this.cardListener?.(cards as ContentCard[]));
    this.cardListener = listener;
    braze?.requestContentCardsRefresh();
  }

  private async load(): Promise<Braze | undefined> {
    const braze = await import('@braze/web-sdk').catch(() => undefined);
    const isReady = braze?.initialize(this.settings.brazeApiKey, {
      baseUrl: this.settings.BRAZE_SDK_ENDPOINT,
      enableLogging: this.settings.releaseEnv.toLowerCase() !== 'prod',
      doNotLoadFontAwesome: true,
      allowUserSuppliedJavascript: true,
      // Its own worker would take the place of the app's.
      manageServiceWorkerExternally: true,
    });
    if (!isReady) return undefined;
    braze?.automaticallyShowInAppMessages();
    return (window.appboy = braze);
  }
}
