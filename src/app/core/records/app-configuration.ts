/** The app back end's answer at start and on every resume. */
export interface AppConfiguration {
  maintenance?: { enable?: boolean; message?: string };
  help?: HelpSettings;
  app_review?: { enable?: boolean };
  version?: VersionRules;
  /** Rules of its own for iOS; anything but a record means that `version` serves both. */
  ios_version?: VersionRules | string | boolean | null;
  /** When the remote web components last changed, and the notice that offers a reload. */
  wc_refresh?: {
    lastUpdate?: number | string;
    title?: string;
    description?: string;
    cancelLabel?: string;
    continueLabel?: string;
  };
  notification_center?: { enable?: boolean };
  [feature: string]: unknown;
}

export interface VersionRules {
  enable?: boolean;
  minimum?: string;
  latest?: string;
  android_url?: string;
  ios_url?: string;
  minimum_title?: string;
  minimum_message?: string;
  latest_title?: string;
  latest_message?: string;
}

export interface HelpSettings {
  enable_zendesk?: boolean;
  help_url?: string;
  /** The sign-in help article and the title of the browser that shows it. */
  login_link?: string;
  login_title?: string;
  help_title?: string;
  help_icon?: string;
}
