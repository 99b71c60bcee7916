/*
 * Asks for a phone number and hands it to the parent's `send` function, which decides whether it
 * is accepted. Texts, buttons and length limits come from the back end through the inputs, with
 * the country's limits as a fallback. The control's status drives the continue button, and a
 * rejection from `send` is written back to the same control as an error, so the button is disabled
 * again.
 */
import { Component, ElementRef, afterNextRender, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { isOffered } from '@core/format/values';
import type { BackendAction } from '@core/records/backend';
import type { NumberField } from '@core/records/offers';
import { requiredField } from '@shared/forms/configured-field';
import { blurTextField } from '@shared/forms/blur-text-field';
import { OnePress } from '@shared/forms/one-press';
import { OtherNumberFieldComponent } from '@shared/forms/other-number-field.component';

/** Form for the number of another line. */
@Component({
  selector: 'kelda-number-form',
  imports: [IonButton, OtherNumberFieldComponent, TranslatePipe],
  template: `
    <form class="card" (submit)="$event.preventDefault(); proceed()">
      <h2>{{ description() }}</h2>
      <kelda-other-number-field fieldId="phoneNo" messageId="msisdnDesc" [field]="numberField()" [control]="phoneNo" />
      <div class="button-row">
        @if (isOffered(actions()?.cancel)) {
          <ion-button [id]="idStart() + 'CancelBtn'" fill="outline" (click)="cancelled.emit()">
            {{ actions()?.cancel?.label || 'CANCEL' | translate }}
          </ion-button>
        }
        @if (isOffered(actions()?.continue)) {
          <ion-button [id]="idStart() + 'ContinueBtn'" type="submit" [disabled]="!canContinue() || press.isBusy()">
            {{ actions()?.continue?.label || 'GENERIC.CONTINUE' | translate }}
          </ion-button>
        }
      </div>
    </form>
  `,
})
export class NumberFormComponent {
  private readonly country = inject(CountryService);
  private readonly translate = inject(TranslateService);
  protected readonly press = new OnePress();

  readonly description = input<string | null>();
  readonly field = input.required<NumberField | null | undefined>();
  readonly actions = input<{ cancel?: BackendAction | null; continue?: BackendAction | null } | null>();
  /** Prefix of the buttons' ids. */
  readonly idStart = input.required<string>();
  /**
   * Receives the number without its dialling prefix. Returns an error message, as a text or a translation key, if the
   * number was rejected.
   */
  readonly send = input.required<(phoneNo: string) => Promise<string | undefined>>();
  /**
   * Only tells the parent about the press. The form keeps its number and doesn't close itself.
   */
  readonly cancelled = output<void>();

  protected readonly isOffered = isOffered;
  protected readonly phoneNo = new FormControl('', { nonNullable: true });
  /**
   * `statusChanges` doesn't emit the current status on subscription, so the signal is undefined at
   * first and continuing is blocked until the control reports `VALID`.
   */
  private readonly status = toSignal(this.phoneNo.statusChanges);
  protected readonly canContinue = computed(() => this.status() === 'VALID');
  /** Field for the phone number, with default values for everything that the back end leaves out. */
  protected readonly numberField = computed(() => {
    // `validations` is taken out because its keys are renamed below, from `minlength` to
    // `minLength`. The other properties pass through as they are.
    const { validations, ...field } = this.field() ?? {};
    // A limit of `'8'` becomes 8. A missing one becomes NaN, and an empty text or 0 becomes 0, so
    // all of these fall back to the country's limit.
    const minLength = Number(validations?.minlength) || this.country.getPhoneNumberMinLength();
    const maxLength = Number(validations?.maxlength) || this.country.getPhoneNumberMaxLength();
    return requiredField({ ...field, validations: { minLength, maxLength } }, 'Número de teléfono');
  });

  constructor() {
    // `inject` works only while the component is being constructed, so the element is fetched here
    // and not in the callback.
    const form = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The form often appears some time after its page, which gives the focus to its heading until then.
    afterNextRender(() => form.querySelector('input')?.focus());
  }

  protected proceed(): Promise<void> {
    return this.press.run(async () => {
      // The form's submit event can occur without a press on the button, so the button's disabled
      // state isn't enough to keep an invalid number back.
      if (!this.canContinue()) return;
      blurTextField();
      const problem = await this.send()(this.country.getCurrentPhoneNumber(this.phoneNo.value));
      // `instant` returns a text that isn't a translation key unchanged, so both kinds of message
      // work. The error makes the status `INVALID` and stays until the control is validated again,
      // which happens when the user edits the number.
      if (problem) this.phoneNo.setErrors({ refused: this.translate.instant(problem) });
    });
  }
}
