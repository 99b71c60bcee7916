import { CUSTOM_ELEMENTS_SCHEMA, Component, input } from '@angular/core';
import type { DatetimeCustomEvent } from '@ionic/core';
import { defineCustomElement } from '@ionic/core/components/ion-datetime.js';
import { TranslatePipe } from '@ngx-translate/core';
import { dayOf } from './usage-filter';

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
  }

  protected choose(event: Event): void {
    const { value } = (event as DatetimeCustomEvent).detail;
    this.onChosen()(dayOf([value].flat()[0]));
  }
}
