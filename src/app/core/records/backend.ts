/*
 * The back ends write null where a field is absent, or leave it out. Only what the app itself makes has fields
 * that are always there.
 */

/**
 * Where there is nothing to list, a text (mostly an empty one) or null may stand, and a record where each entry has a key:
 * read it with `listOf`.
 */
export type ListOf<T> = readonly (T | null)[] | Readonly<Record<string, T | null>> | string | null;

/** One displayable field of an app back-end answer. A screen shows it only when `show` is true. */
export interface BackendValue<V = unknown> {
  value?: V | null;
  formattedValue?: string | null;
  label?: string | null;
  show?: boolean | null;
}

/** An answer of the app back end: the content, and how to present it. */
export interface BackendResponse<Data = unknown, Config = BackendConfig> {
  data?: Data | null;
  config?: Config | null;
}

export interface BackendConfig {
  title?: BackendValue<string> | string | null;
  subtitle?: BackendValue<string> | string | null;
  description?: BackendValue<string> | string | null;
  message?: BackendMessage | null;
  actions?: Record<string, BackendAction | undefined | null> | null;
  forms?: Record<string, BackendForm | undefined | null> | null;
  form?: BackendForm | null;
  options?: Record<string, unknown> | null;
  /** Opaque values that a later call must echo. */
  params?: Record<string, unknown> | null;
  /** What to show while an order is pending. */
  pending?: { actions?: Record<string, BackendAction | undefined | null> | null } | null;
}

export interface BackendMessage {
  label?: string | null;
  body?: string | null;
}

/** A button or link. One that opens a remote web component carries `tagHtml`, `slug` and `scriptUrl`. */
export interface BackendAction {
  show?: boolean | null;
  label?: string | null;
  value?: unknown;
  url?: string | null;
  externalUrl?: string | null;
  type?: string | null;
  icon?: string | null;
  description?: string | null;
  title?: string | null;
  options?: unknown;
  tagHtml?: string | null;
  slug?: string | null;
  scriptUrl?: string | null;
  supportedVersions?: VersionRange | null;
}

export type BackendForm = Record<string, BackendField | undefined | null>;

export interface BackendField extends BackendValue {
  placeholder?: string | null;
  type?: string | null;
  options?: unknown;
  validations?: FieldValidations | null;
}

/** Absent members impose nothing. Numbers may come as text. */
export interface FieldValidations {
  required?: boolean | null;
  minLength?: number | string | null;
  maxLength?: number | string | null;
  min?: number | string | null;
  max?: number | string | null;
  minValue?: number | string | null;
  maxValue?: number | string | null;
  minDate?: string | null;
  maxDate?: string | null;
  allowedCreditCards?: ListOf<string>;
}

export interface VersionRange {
  min?: string | null;
  max?: string | null;
}

/** What became of something that was to be taken off. */
export type RemovalAnswer = BackendResponse<
  unknown,
  { status?: 'success' | (string & {}) | null; message?: { body?: string | null } | null }
>;
