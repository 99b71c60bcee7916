/** Web component that the operator serves: a custom element, and the script that defines it. */
export interface RemoteComponent {
  tagHtml: string;
  /** Name of the component's script, which may define several elements. */
  slug: string;
  /**
   * Address of the script. It comes from settings, a back end or another component, never from the app's own address.
   */
  scriptUrl: string;
  title?: string | null;

  // Options for the component that links the accounts of an identity document.
  showSkip?: boolean;
  isAutoLink?: boolean;
  isEmptyState?: boolean;
}

/** Family of a component. It determines which data the component receives, and which of its events are handled. */
export type ComponentFamily = 'account' | 'premium' | 'notifications';

export const CODE_COMPONENT = 'identity-validation-otp';
export const DOCUMENT_COMPONENT = 'identity-document-association';

/** Returns the component that a record of a template or an action names, or `undefined` if it names none. */
export function remoteComponentOf(record: Record<string, unknown> | null | undefined): RemoteComponent | undefined {
  const { tagHtml, slug, scriptUrl } = record ?? {};
  if (![tagHtml, slug, scriptUrl].every((text) => typeof text === 'string' && text)) return undefined;
  return record as unknown as RemoteComponent;
}

/** Event that a component sends through its element. All of it is outside input. */
export interface ElementEvent {
  eventId?: string;
  eventType?: string;
  data?: Record<string, unknown>;
}

/** Message from a component to the page around it. */
export type ComponentEvent =
  | { kind: 'loading'; isLoading: boolean; eventId: string }
  | { kind: 'message'; type: 'success' | 'error'; text: string }
  | { kind: 'title'; title: string }
  | { kind: 'codeChecked' }
  | { kind: 'documentAdded' };
