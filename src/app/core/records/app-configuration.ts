/** The app back end's answer at start and on every resume. */
export interface AppConfiguration {
  maintenance?: { enable?: boolean | null; message?: string | null } | null;
  help?: HelpSettings | null;
  app_review?: { enable?: boolean | null } | null;
  version?: VersionRules | null;
  /** Rules of its own for iOS; anything but a record means that `version` serves both. */
  ios_version?: VersionRules | string | boolean | null;
  /** When the remote web components last changed, and the notice that offers a reload. */
  wc_refresh?: {
    lastUpdate?: number | string | null;
    title?: string | null;
    description?: string | null;
    cancelLabel?: string | null;
    continueLabel?: string | null;
  } | null;
  notification_center?: { enable?: boolean | null } | null;
  [feature: string]: unknown;
}

export interface VersionRules {
  enable?: boolean | null;
  minimum?: string | null;
  latest?: string | null;
  android_url?: string | null;
  ios_url?: string | null;
  minimum_title?: string | null;
  minimum_message?: string | null;
  latest_title?: string | null;
  latest_message?: string | null;
}

export interface HelpSettings {
  enable_zendesk?: boolean | null;
  help_url?: string | null;
  /** The sign-in help article and the title of the browser that shows it. */
  login_link?: string | null;
  login_title?: string | null;
  help_title?: string | null;
  help_icon?: string | null;
}
