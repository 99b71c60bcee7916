import type { Params } from '@angular/router';
import type { BackendAction, BackendValue } from '@core/records/backend';

/** Message for requested information that isn't available. */
export const NO_INFORMATION =
  'En este momento no podemos obtener la información solicitada, por favor, intente de nuevo más tarde.';

/** Describes what a widget or page shows when it has no data. All texts come from the back end's answer. */
export interface ApiErrorCardData {
  /** Value of the back end's field `noData`. With "hide", the whole widget disappears. */
  type: 'no_access' | 'empty' | 'is_convergent' | (string & {});
  title?: BackendValue<string> | null;
  message?: string | null;
  /** Icon with its size in pixels. A missing size counts as 32. */
  icon?: { src: string; width?: number; height?: number };
  /**
   * Button that buys something. `value` is a section of the purchases page, or "autopayment", which the widget around
   * the card handles.
   */
  comprarBtn?: ErrorCardButton & { value?: string | null };
  ingresarBtn?: ErrorCardButton & { type?: string };
  verDetallesBtn?: ErrorCardButton & { value?: DetailsTarget };
  webComponentBtn?: (ErrorCardButton & { value?: BackendAction }) | null;
}

interface ErrorCardButton {
  show?: boolean | null;
  name?: string | null;
}

/** Page with usage details, in the app or outside it. */
export interface DetailsTarget {
  url?: string;
  queryParam?: Params;
  externalUrl?: string;
  webViewTitle?: string;
}
