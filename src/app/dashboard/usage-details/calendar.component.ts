import {
  CUSTOM_ELEMENTS_SCHEMA,
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  inject,
  input,
} from '@angular/core';
import type { DatetimeCustomEvent } from '@ionic/core';
import { defineCustomElement } from '@ionic/core/components/ion-datetime.js';
import { TranslatePipe } from '@ngx-translate/core';
import { dayOf } from './usage-filter';

/** Labels for screen readers that Ionic's calendar only has in English, with their translations. */
const labels = [
  ['Today', 'Hoy'],
  ['Previous month', 'Mes anterior'],
  ['Next month', 'Mes siguiente'],
  ['Show year picker', 'Elegir mes y año'],
  ['Hide year picker', 'Elegir día'],
  ['Select a month', 'Mes'],
  ['Select a year', 'Año'],
] as const;

/** Dialog that asks for a day. Days are written as "2024-12-31"; an empty `min` or `max` sets no limit. */
@Component({
  selector: 'kelda-calendar',
  imports: [TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    <ion-datetime
      presentation="date"
      size="cover"
      locale="es-ES"
      [value]="value() || undefined"
      [min]="min() || undefined"
      [max]="max() || undefined"
      [showDefaultButtons]="true"
      [cancelText]="'CALL_SMS_DETAIL.CANCEL' | translate"
      [doneText]="'CALL_SMS_DETAIL.DONE' | translate"
      (ionChange)="choose($event)"
    />
  `,
})
export class CalendarComponent {
  readonly value = input('');
  readonly min = input('');
  readonly max = input('');
  /** Called with the chosen day. The calendar closes by itself. */
  readonly onChosen = input.required<(day: string) => void>();

  constructor() {
    // Use Ionic's calendar without its Angular wrapper, which would add the forms package to the first load of the app.
    defineCustomElement();
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const changes = new MutationObserver(() => translateLabels(host.querySelector('ion-datetime')?.shadowRoot));
    afterNextRender(() => {
      const calendar = host.querySelector('ion-datetime')?.shadowRoot;
      if (calendar) changes.observe(calendar, { subtree: true, childList: true, attributes: true });
    });
    inject(DestroyRef).onDestroy(() => changes.disconnect());
  }

  protected choose(event: Event): void {
    const { value } = (event as DatetimeCustomEvent).detail;
    this.onChosen()(dayOf([value].flat()[0]));
  }
}

/** Translates the labels of the calendar, and those within its parts, such as the buttons of Ionic. */
function translateLabels(root: ShadowRoot | null | undefined): void {
  for (const element of root?.querySelectorAll('*') ?? []) {
    translateLabels(element.shadowRoot);
    const label = element.getAttribute('aria-label') ?? '';
    const [english, spanish] = labels.find(([text]) => label.startsWith(text)) ?? [];
    if (english && spanish) element.setAttribute('aria-label', label.replace(english, spanish));
  }
}
