/** A web component that the operator serves: a custom element, and the script that defines it. */
export interface RemoteComponent {
  tagHtml: string;
  /** Names the script. One script may define several elements. */
  slug: string;
  /** From settings, a back end or another component; never from the app's address. */
  scriptUrl: string;
  title?: string | null;

  // Of the one that links the accounts of an identity document
  showSkip?: boolean;
  isAutoLink?: boolean;
  isEmptyState?: boolean;
}

/** Whose component it is decides what it is told, and which of its events are heard. */
export type ComponentFamily = 'account' | 'premium' | 'notifications';

export const CODE_COMPONENT = 'identity-validation-otp';
export const DOCUMENT_COMPONENT = 'identity-document-association';

/** Nothing for a template's or action's record that names no component. */
export function remoteComponentOf(record: Record<string, unknown> | null | undefined): RemoteComponent | undefined {
  const { tagHtml, slug, scriptUrl } = record ?? {};
  if (![tagHtml, slug, scriptUrl].every((text) => typeof text === 'string' && text)) return undefined;
  return record as unknown as RemoteComponent;
}

/** What a component raises on its element. All of it is outside input. */
export interface RemoteEvent {
  eventId?: string;
  eventType?: string;
  data?: Record<string, unknown>;
}

/** What the page around a component is told. */
export type RemoteNews =
  | { kind: 'loading'; isLoading: boolean; eventId: string }
  | { kind: 'message'; type: 'success' | 'error'; text: string }
  | { kind: 'title'; title: string }
  | { kind: 'codeChecked' }
  | { kind: 'documentAdded' };
