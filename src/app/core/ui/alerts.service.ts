import { Injectable, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import type { AlertButton, AlertOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { CountryService } from '../accounts/country.service';
import { keepAmountsTogether } from '../format/line-breaks';
import type { AlertExtras } from '../events/bus-messages';
import { DataEventsService } from '../events/data-events.service';
import type { AlertKind } from '../events/event-emit.service';
import { PageVisitService, closeWithPage } from './page-visit.service';
import { OverlaysService } from './overlays.service';

/** Interface of a page's banner (`kelda-alert`), for classes that show messages there without knowing the component. */
export interface PageAlert {
  show(type: AlertKind, text: string, extras?: AlertExtras): void;
  hideAlert(): void;
  /**
   * Shows a message for as long as a state of the page lasts, such as a lost connection. Other messages take precedence
   * over it. `undefined` removes the message.
   */
  keepShowing(text: string | undefined): void;
}

interface Question {
  header?: string;
  message?: string;
  yes: string;
  no: string;
  /** Marks the "yes" button as destructive, because the action can't be undone. */
  deletes?: true;
}

const settingsTexts = { contact: 'THIRDPARTY.SETTINGS_TEXT', barcode: 'THIRDPARTY.SETTINGS_BARCODE_TEXT' };

@Injectable({ providedIn: 'root' })
export class AlertsService {
  private readonly overlays = inject(OverlaysService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly translate = inject(TranslateService);
  private readonly country = inject(CountryService);
  private isAsking = false;

  async presentSimpleAlert(header: string): Promise<void> {
    await this.present({ header, buttons: [{ text: 'OK' }] });
  }

  /** Opens an alert that closes when the session ends. Its `onDidDismiss()` tells which button the user pressed. */
  async presentCustomAlert(
    header: string,
    message: string,
    buttons: AlertButton[],
    cssClass?: string,
  ): Promise<HTMLIonAlertElement> {
    const alert = await this.present({ id: 'alertMessage', mode: 'md', header, message, buttons, cssClass });
    this.closeWithSession(alert);
    return alert;
  }

  /**
   * Asks for a yes or no before something is bought or deleted. Closing the question or leaving its page means no.
   * Texts may be translation keys.
   */
  async confirms(question: Question): Promise<boolean> {
    // Return false while another question is open, so that a double tap doesn't open two questions.
    if (this.isAsking) return false;
    this.isAsking = true;
    const page = this.pageVisit.leaveSignal;
    const yes = question.deletes ? 'destructive' : 'confirm';
    try {
      const text = (key = '') => (key ? this.translate.instant(key) : '');
      const alert = await this.presentCustomAlert(text(question.header), text(question.message), [
        { text: text(question.no), role: 'cancel' },
        { text: text(question.yes), role: yes },
      ]);
      closeWithPage(alert, page);
      return (await alert.onDidDismiss()).role === yes && !page.aborted;
    } finally {
      this.isAsking = false;
    }
  }

  /**
   * Asks which phone number to use if a person in the device's contacts has several. Resolves with `undefined` if the
   * user cancels.
   */
  async presentAlertRadio(numbers: readonly { value: string }[]): Promise<string | undefined> {
    const alert = await this.present({
      mode: 'ios',
      cssClass: 'contact-alert',
      backdropDismiss: true,
      header: this.translate.instant('THIRDPARTY.CONTACT_HEADER'),
      inputs: numbers.map(({ value }, i) => ({
        type: 'radio',
        name: `radio${i}`,
        label: value,
        value: this.country.getNumberList(value),
        checked: i === 0,
      })),
      buttons: [
        { text: this.translate.instant('CANCEL'), role: 'cancel', cssClass: 'secondary' },
        { text: this.translate.instant('GENERIC.CONTINUE'), role: 'confirm' },
      ],
    });
    const { data, role } = await alert.onDidDismiss<{ values: string }>();
    return role === 'confirm' ? data?.values : undefined;
  }

  /** Offers to open the device's settings after a refused permission. Resolves with true if the user accepts. */
  alertSetting(kind: 'contact' | 'barcode'): Promise<boolean> {
    return this.confirms({ message: settingsTexts[kind], no: 'CANCEL', yes: 'SETTINGS' });
  }

  async showToast(message: string, duration = 5000): Promise<void> {
    const toast = await this.overlays.toast({ message, duration, position: 'top' });
    await toast.present();
  }

  private async present(
    options: Omit<AlertOptions, 'buttons'> & { buttons: AlertButton[] },
  ): Promise<HTMLIonAlertElement> {
    const buttons = options.buttons.map((button) => ({ ...button, id: `${button.text}Btn` }));
    const header = keepAmountsTogether(options.header ?? '');
    const message = keepAmountsTogether(String(options.message ?? ''));
    const alert = await this.overlays.alert({ backdropDismiss: false, ...options, header, message, buttons });
    nameParts(alert);
    this.showMarkup(alert, message);
    leaveByKeyboard(alert);
    await alert.present();
    return alert;
  }

  /** Renders the HTML in a message, such as a link or emphasis, because the framework shows messages as plain text. */
  private showMarkup(alert: HTMLElement, message: string): void {
    const element = alert.querySelector('.alert-message');
    if (element && message.includes('</')) {
      element.innerHTML = this.sanitizer.sanitize(SecurityContext.HTML, message) ?? '';
    }
  }

  private closeWithSession(alert: HTMLIonAlertElement): void {
    const key = 'CLOSE_SESSION_LOGOUT_POPUP';
    const closing = this.dataEvents
      .getDataEvent(key)
      .pipe(filter(Boolean))
      .subscribe(() => {
        this.dataEvents.setDataEvent(key, null);
        void alert.dismiss();
      });
    void alert.onDidDismiss().then(() => closing.unsubscribe());
  }
}

/**
 * Makes the Escape key press the cancel button, or the only button. The framework supports Escape only for alerts that
 * also close by a tap outside them.
 */
function leaveByKeyboard(alert: HTMLIonAlertElement): void {
  alert.addEventListener('keydown', ({ key, repeat }) => {
    if (key !== 'Escape' || repeat || alert.backdropDismiss) return;
    alert.querySelector<HTMLElement>('.alert-button-role-cancel, .alert-button:only-child')?.click();
  });
}

const namedParts = [
  { part: '.alert-title', id: 'titleId', relation: 'aria-labelledby' },
  { part: '.alert-message', id: 'messageID', relation: 'aria-describedby' },
];

/**
 * Gives the alert's title and message fixed ids, and updates the ARIA attributes that refer to them. If another open
 * alert already has these ids, this one keeps its own.
 */
function nameParts(alert: HTMLElement): void {
  for (const { part, id, relation } of namedParts) {
    const element = alert.querySelector(part);
    if (!element || document.getElementById(id)) continue;
    element.id = id;
    alert.querySelector(`[${relation}]`)?.setAttribute(relation, id);
  }
  // Name an alert without a title by its message, so that screen readers can announce it.
  const dialog = alert.querySelector('[aria-describedby]:not([aria-labelledby])');
  dialog?.setAttribute('aria-labelledby', dialog.getAttribute('aria-describedby') ?? '');
}
