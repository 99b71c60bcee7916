/**
 * Answer of the app back end that is loaded at start and whenever the user returns to the app: feature flags, version
 * rules and texts.
 */
export interface AppConfiguration {
  maintenance?: { enable?: boolean | null; message?: string | null } | null;
  help?: HelpSettings | null;
  app_review?: { enable?: boolean | null } | null;
  version?: VersionRules | null;
  /**
   * Rules that decide which iOS versions of the app have to be updated. If this field isn't an object, `version`
   * applies to iOS, too.
   */
  ios_version?: VersionRules | string | boolean | null;
  /** Time of the last change to the remote components, and the texts of the message that offers to reload them. */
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
  /** Address of the help article about the sign-in. It opens in an in-app browser with the title `login_title`. */
  login_link?: string | null;
  login_title?: string | null;
  help_title?: string | null;
  help_icon?: string | null;
}
