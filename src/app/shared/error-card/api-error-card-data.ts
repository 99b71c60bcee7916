import type { Params } from '@angular/router';
import type { BackendAction, BackendValue } from '@core/records/backend';

/** A state without data, as a widget or page reads it from the back end's answer. All texts are the back end's. */
export interface ApiErrorCardData {
  /** The `value` of the back end's `noData`. For "hide" the host shows no card at all. */
  type: 'no_access' | 'empty' | 'is_convergent' | (string & {});
  title?: BackendValue<string> | null;
  message?: string | null;
  /** In pixels; 32 where a size is missing. */
  icon?: { src: string; width?: number; height?: number };
  /** `value` names what is bought: a section of the purchases page, or "autopayment", which the host handles. */
  comprarBtn?: ErrorCardButton & { value?: string };
  ingresarBtn?: ErrorCardButton & { type?: string };
  verDetallesBtn?: ErrorCardButton & { value?: DetailsTarget };
  webComponentBtn?: (ErrorCardButton & { value?: BackendAction }) | null;
}

interface ErrorCardButton {
  show?: boolean | null;
  name?: string | null;
}

/** A page of the app, or one outside it. */
export interface DetailsTarget {
  url?: string;
  queryParam?: Params;
  externalUrl?: string;
  webViewTitle?: string;
}
