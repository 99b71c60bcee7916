/**
 * Plugins of external services for analytics, engagement and surveys. If a plugin is missing, calls do nothing unless
 * noted otherwise.
 */

export interface AnalyticsMessage {
  _sMessage: string;
  data?: object;
  utm?: object | null;
}

export abstract class SegmentNative {
  /**
   * False if the build has no native analytics plugin: the service's web package then sends the events, also in device
   * builds.
   */
  abstract readonly available: boolean;
  abstract track(message: AnalyticsMessage): void;
  abstract page(message: AnalyticsMessage): void;
  abstract identify(message: AnalyticsMessage): void;
  abstract reset(message: AnalyticsMessage): void;
  abstract anonymousId(message: AnalyticsMessage): Promise<string | undefined>;
  /** Opens the device's mail application. Resolves with false if there is none. */
  abstract coolMethod(): Promise<boolean>;
  /** Asks for access to the camera. Resolves with "CAMERA PERMISSION GRANTED" or "CAMERA PERMISSION DENIED". */
  abstract camera(message: AnalyticsMessage): Promise<string>;
}

export interface EngagementProfile {
  userId: string;
  email?: string;
  firstName?: string;
  lastName?: string;
  gender: 'f' | 'm' | 'u';
  phoneNumber?: string;
  country: string;
  attributes: Record<string, string | boolean | undefined>;
}

export interface ContentCard {
  viewed: boolean;
}

/** Engagement service, which sends messages ("content cards") to users. */
export abstract class EngagementSdk {
  abstract start(): Promise<void>;
  abstract setProfile(profile: EngagementProfile): Promise<void>;
  abstract logEvent(name: string): Promise<void>;
  /**
   * Loads the messages that the engagement service has for the user. `listener` receives them now, and again after each
   * change.
   */
  abstract refreshCards(listener: (cards: ContentCard[]) => void): Promise<void>;
  /**
   * Removes the data that the engagement service keeps about the user on this device. Called at the end of a session.
   * The next session starts the service again.
   */
  abstract clearUser(): Promise<void>;
}

export abstract class SurveySdk {
  /**
   * Whether the device's survey plugin can be used. The web build has none: there, the survey's script reads its
   * parameters from the page.
   */
  abstract readonly available: boolean;
  abstract start(key: string): void;
  abstract setParameter(name: string, value: string): void;
  /** Shows a survey. Rejects if that isn't possible. */
  abstract showForm(id: string): Promise<void>;
}
