/** One displayable field of an app back-end answer. A screen shows it only when `show` is true. */
export interface BackendValue<V = unknown> {
  value?: V;
  formattedValue?: string;
  label?: string;
  show?: boolean;
}

/** An answer of the app back end: the content, and how to present it. */
export interface BackendResponse<Data = unknown, Config = BackendConfig> {
  data?: Data;
  config?: Config;
}

export interface BackendConfig {
  title?: BackendValue<string> | string;
  subtitle?: BackendValue<string> | string;
  description?: BackendValue<string> | string;
  message?: BackendMessage;
  actions?: Record<string, BackendAction | undefined>;
  forms?: Record<string, BackendForm | undefined>;
  form?: BackendForm;
  options?: Record<string, unknown>;
  /** Opaque values that a later call must echo. */
  params?: Record<string, unknown>;
  /** What to show while an order is pending. */
  pending?: { actions?: Record<string, BackendAction | undefined> };
}

export interface BackendMessage {
  label?: string;
  body?: string;
}

/** A button or link. One that opens a remote web component carries `tagHtml`, `slug` and `scriptUrl`. */
export interface BackendAction {
  show?: boolean;
  label?: string;
  value?: unknown;
  url?: string;
  externalUrl?: string;
  type?: string;
  icon?: string;
  description?: string;
  title?: string;
  options?: unknown;
  tagHtml?: string;
  slug?: string;
  scriptUrl?: string;
  supportedVersions?: VersionRange;
}

export type BackendForm = Record<string, BackendField | undefined>;

export interface BackendField extends BackendValue {
  placeholder?: string;
  type?: string;
  options?: unknown;
  validations?: FieldValidations;
}

/** Absent members impose nothing. Numbers may come as text. */
export interface FieldValidations {
  required?: boolean;
  minLength?: number | string | null;
  maxLength?: number | string | null;
  min?: number | string;
  max?: number | string;
  minValue?: number | string;
  maxValue?: number | string;
  minDate?: string;
  maxDate?: string;
  allowedCreditCards?: string[];
}

export interface VersionRange {
  min?: string | null;
  max?: string | null;
}
