import { Injectable, SecurityContext, inject } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import type { AlertButton, AlertOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { CountryService } from '../accounts/country.service';
import { unbroken } from '../format/unbroken';
import type { AlertExtras } from '../events/bus-messages';
import { DataEventsService } from '../events/data-events.service';
import type { AlertKind, EmittedEvent } from '../events/event-emit.service';
import { FrontPageService, closeWithPage } from './front-page.service';
import { OverlaysService } from './overlays.service';

/** The banner inside a page, as far as a message from elsewhere needs it. */
export interface PageAlert {
  show(type: AlertKind, text: string, extras?: AlertExtras): void;
  hideAlert(): void;
  /** How things stand on the page, as long as they do. Other messages go before it. */
  keepShowing(text: string | undefined): void;
}

interface Question {
  header?: string;
  message?: string;
  yes: string;
  no: string;
  /** What a yes takes away doesn't come back by itself. */
  deletes?: true;
}

const settingsTexts = { contact: 'THIRDPARTY.SETTINGS_TEXT', barcode: 'THIRDPARTY.SETTINGS_BARCODE_TEXT' };

@Injectable({ providedIn: 'root' })
export class AlertsService {
  private readonly overlays = inject(OverlaysService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly front = inject(FrontPageService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly translate = inject(TranslateService);
  private readonly country = inject(CountryService);
  private isAsking = false;

  async presentSimpleAlert(header: string): Promise<void> {
    await this.present({ header, buttons: [{ text: 'OK' }] });
  }

  /** `await (await …).onDidDismiss()` tells how the user left it. */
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

  /** A question before something is bought or given up. Leaving it, or its page, is a no. Texts may be keys. */
  async confirms(question: Question): Promise<boolean> {
    // A second press asks nothing more.
    if (this.isAsking) return false;
    this.isAsking = true;
    const page = this.front.stay;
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

  /** Asks which number of a contact is meant; nothing when the user cancels. */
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

  /** After a refused permission. True when the user wants to go to the device's settings. */
  alertSetting(kind: 'contact' | 'barcode'): Promise<boolean> {
    return this.confirms({ message: settingsTexts[kind], no: 'CANCEL', yes: 'SETTINGS' });
  }

  async showToast(message: string, duration = 5000): Promise<void> {
    const toast = await this.overlays.toast({ message, duration, position: 'top' });
    await toast.present();
  }

  /** Hands a message from elsewhere to the page's banner; one for another page, or for none, hides it. */
  showHideAlert(event: EmittedEvent, pageName: string, alert: PageAlert): void {
    if (event.eventType !== 'alert') return;
    const { show, type, message } = event.data;
    if (event.data.pageName !== pageName) alert.hideAlert();
    else if (show) alert.show(type ?? 'info', message ?? '');
  }

  private async present(
    options: Omit<AlertOptions, 'buttons'> & { buttons: AlertButton[] },
  ): Promise<HTMLIonAlertElement> {
    const buttons = options.buttons.map((button) => ({ ...button, id: `${button.text}Btn` }));
    const header = unbroken(options.header ?? '');
    const message = unbroken(String(options.message ?? ''));
    const alert = await this.overlays.alert({ backdropDismiss: false, ...options, header, message, buttons });
    nameParts(alert);
    this.showMarkup(alert, message);
    leaveByKeyboard(alert);
    await alert.present();
    return alert;
  }

  /** Some texts carry a link or emphasis, which the framework would show as characters. */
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

/** Escape is the button that gives up, or the only one. The framework ties it to taps beside the alert. */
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

/** Gives the title and the message of the first open alert fixed ids; the dialog goes on pointing at them. */
function nameParts(alert: HTMLElement): void {
  for (const { part, id, relation } of namedParts) {
    const element = alert.querySelector(part);
    if (!element || document.getElementById(id)) continue;
    element.id = id;
    alert.querySelector(`[${relation}]`)?.setAttribute(relation, id);
  }
  // Without a title its message names the dialog, too.
  const dialog = alert.querySelector('[aria-describedby]:not([aria-labelledby])');
  dialog?.setAttribute('aria-labelledby', dialog.getAttribute('aria-describedby') ?? '');
}
