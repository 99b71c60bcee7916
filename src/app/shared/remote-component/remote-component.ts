/** Web component that the operator serves: a custom element, and the script that defines it. */
export interface RemoteComponent {
  tagHtml: string;
  /** Name of the component's script, which may define several elements. */
  slug: string;
  /**
   * Address of the component's script. It comes from settings, a back end or another component, but never from the
   * page's address, because anybody can write a link.
   */
  scriptUrl: string;
  title?: string | null;

  // Options for the component that links the accounts of an identity document.
  showSkip?: boolean;
  isAutoLink?: boolean;
  isEmptyState?: boolean;
}

/**
 * Kind of remote component: "premium" shows premium services, "notifications" the user's messages, "account" anything
 * else. It determines which data the component receives, and which of its events are handled.
 */
export type ComponentFamily = 'account' | 'premium' | 'notifications';

export const CODE_COMPONENT = 'identity-validation-otp';
export const DOCUMENT_COMPONENT = 'identity-document-association';

/**
 * Returns the remote component that a record describes, such as an entry of an account's template. Undefined if it
 * describes none.
 */
export function remoteComponentOf(record: Record<string, unknown> | null | undefined): RemoteComponent | undefined {
  const { tagHtml, slug, scriptUrl } = record ?? {};
  if (![tagHtml, slug, scriptUrl].every((text) => typeof text === 'string' && text)) return undefined;
  return record as unknown as RemoteComponent;
}

/**
 * Event that a remote component sends through its element. Its data can't be trusted, because another server provides
 * the component.
 */
export interface ElementEvent {
  eventId?: string;
  eventType?: string;
  data?: Record<string, unknown>;
}

/** Event of a remote component that concerns the page around it, for example a message to show. */
export type ComponentEvent =
  | { kind: 'loading'; isLoading: boolean; eventId: string }
  | { kind: 'message'; type: 'success' | 'error'; text: string }
  | { kind: 'title'; title: string }
  | { kind: 'codeChecked' }
  | { kind: 'documentAdded' };
