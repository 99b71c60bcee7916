import { type Signal, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BrowserService } from '@core/browser/browser.service';
import type { AlertKind } from '@core/events/event-emit.service';
import type { InfoMessage } from '@core/records/account';
import type { AlertComponent } from '@shared/alert/alert.component';
import { connectionNotice } from '@shared/alert/page-alerts';
import type { ArrivalMessage } from './arrival';

/** Messages in the banner of the page with the list of accounts. Each has at most one button. */
export interface Banner {
  hide(): void;
  showOutcome(outcome: ArrivalMessage): void;
  /** Shows a message of the back end, whose button opens a page. */
  showInfo(message: InfoMessage): void;
  /** Shows an error, whose button calls `retry`. The text may be a translation key. */
  showError(text: string, retry?: () => void): void;
  /** Runs the action of the button in the current message. */
  pressButton(): void;
}

export function bannerIn(alert: Signal<AlertComponent>): Banner {
  connectionNotice(alert);
  const browser = inject(BrowserService);
  const translate = inject(TranslateService);
  let action: (() => void) | undefined;

  const show = (type: AlertKind, text: string, button?: { text: string; action: () => void }) => {
    action = button?.action;
    alert().show(type, text, { primaryButton: button && { text: button.text } });
  };
  return {
    hide: () => alert().hideAlert(),
    showOutcome: ({ type, text }) => show(type, translate.instant(text)),
    showInfo: ({ value, action: button }) => {
      const { label, url, type } = button ?? {};
      const open = () => void browser.openBrowser(url, label ?? '', type === 'externalLink' ? '_system' : undefined);
      show('info', value ?? '', button?.show ? { text: label || 'VER DETALLES', action: open } : undefined);
    },
    showError: (text, retry) => {
      const button = retry && { text: translate.instant('TRANSACTION.RETRY_BUTTON'), action: retry };
      show('error', translate.instant(text), button);
    },
    pressButton: () => action?.(),
  };
}
