/** The kits of the outside services. Each call does nothing where the kit is absent. */

export interface AnalyticsMessage {
  _sMessage: string;
  data?: object;
  utm?: object | null;
}

export abstract class SegmentNative {
  /** Without the device's own kit its web package reports, also on devices. */
  abstract readonly available: boolean;
  abstract track(message: AnalyticsMessage): void;
  abstract page(message: AnalyticsMessage): void;
  abstract identify(message: AnalyticsMessage): void;
  abstract reset(message: AnalyticsMessage): void;
  abstract anonymousId(message: AnalyticsMessage): Promise<string | undefined>;
  /** Opens the device's mail application. False where it has none. */
  abstract coolMethod(): Promise<boolean>;
  /** Asks for the camera; answers "CAMERA PERMISSION GRANTED" or "CAMERA PERMISSION DENIED". */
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

/** The engagement service, on the web its own web package. */
export abstract class EngagementKit {
  abstract start(): Promise<void>;
  abstract setProfile(profile: EngagementProfile): Promise<void>;
  abstract logEvent(name: string): Promise<void>;
  /** Asks for fresh cards; the listener hears of every later change, too. */
  abstract refreshCards(listener: (cards: ContentCard[]) => void): Promise<void>;
  /** The session has ended. The next one starts the kit anew, and finds nothing of this user there. */
  abstract forget(): Promise<void>;
}

export abstract class SurveyKit {
  /** False on the web, where the survey script reads the page's own record. */
  abstract readonly available: boolean;
  abstract start(key: string): void;
  abstract setParameter(name: string, value: string): void;
  /** Rejects where no survey can be shown. */
  abstract showForm(id: string): Promise<void>;
}
