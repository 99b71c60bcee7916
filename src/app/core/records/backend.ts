/*
 * Back ends may send null for any field, or leave it out, so all fields of their answers are optional. Only records
 * that the app itself makes have required fields.
 */

/**
 * List in an answer of a back end. It may also come as a text (mostly an empty one) or null if there is nothing to
 * list, or as a record with a key for each entry: read it with `listOf`.
 */
export type ListOf<T> = readonly (T | null)[] | Readonly<Record<string, T | null>> | string | null;

/** Field that the app can display, in an answer of the app back end. It is shown only if `show` is true. */
export interface BackendValue<V = unknown> {
  value?: V | null;
  formattedValue?: string | null;
  label?: string | null;
  show?: boolean | null;
}

/** Answer of the app back end: `data` is the content, `config` says how to present it. */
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
  /** Values that a later request must send back unchanged. */
  params?: Record<string, unknown> | null;
  /** Buttons to show while an order is pending. */
  pending?: { actions?: Record<string, BackendAction | undefined | null> | null } | null;
}

export interface BackendMessage {
  label?: string | null;
  body?: string | null;
}

/**
 * Button or link that the back end describes. If it opens a remote component, it has `tagHtml`, `slug` and `scriptUrl`.
 */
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

/** Validation rules of a form field. A missing rule doesn't apply. Numbers may come as text. */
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

/** Answer to a request that ends automatic payments or the automatic renewal of a package. */
export type RemovalAnswer = BackendResponse<
  unknown,
  { status?: 'success' | (string & {}) | null; message?: { body?: string | null } | null }
>;
