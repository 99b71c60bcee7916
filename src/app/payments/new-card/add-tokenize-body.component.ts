import { Component, ElementRef, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { switchMap } from 'rxjs';
import { AUTOMATIC_PAYMENT_JOURNEY, CREDIT_CARDS_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { getCardTypeImage } from '@core/format/cards';
import type { NewCardForm, TermsLine } from '@core/records/cards';
import { cardBrandOf } from '@shared/cards/card-brand';
import { lengthOf } from '@shared/forms/configured-field';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { TermsComponent } from '../terms/terms.component';
import { CardTermsService } from './card-terms.service';
import {
  type TextFieldName,
  type TypedCard,
  cardFormOf,
  rowOf,
  textFieldNames,
  typedCardOf,
  withRequiredFields,
} from './new-card-form';

/**
 * Form for a new card. The back end decides which fields it has, and the surrounding page receives the typed card. The
 * page can add a cancel button and `kelda-password-registration-he` as content of the element:
 *
 *     <kelda-add-tokenize-body [config]="form" submitLabel="CONTINUAR" (submitted)="pay($event)">
 *       <kelda-navigate-back />
 *     </kelda-add-tokenize-body>
 */
@Component({
  selector: 'kelda-add-tokenize-body',
  imports: [FormFieldComponent, IonButton, ReactiveFormsModule, TermsComponent, TranslatePipe],
  templateUrl: './add-tokenize-body.component.html',
  styleUrl: './add-tokenize-body.component.scss',
})
export class AddTokenizeBodyComponent {
  private readonly cardTerms = inject(CardTermsService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly tracking = inject(TrackingService);

  readonly config = input.required<NewCardForm>();
  /** Names of the card brands that are accepted. */
  readonly allowedCards = input.required<readonly string[]>();
  readonly terms = input<TermsLine | null>();
  /** Label of the button that submits the form. If it is missing, the button is hidden. */
  readonly submitLabel = input<string>();
  /** False while the projected content, such as the field for a new password, is incomplete. */
  readonly isComplete = input(true);
  readonly submitted = output<TypedCard>();

  private readonly formConfig = computed(() => withRequiredFields(this.config()));
  protected readonly mainForm = computed(() => cardFormOf(this.formConfig(), this.allowedCards()));
  private readonly change = toSignal(toObservable(this.mainForm).pipe(switchMap(({ events }) => events)));
  protected readonly isValid = computed(() => {
    this.change();
    return this.mainForm().valid && this.isComplete();
  });
  protected readonly brandIcon = computed(() => {
    this.change();
    return getCardTypeImage(cardBrandOf(this.mainForm().controls.creditCard.value ?? ''));
  });
  protected readonly fields = computed(() =>
    textFieldNames.flatMap((name) => {
      const row = rowOf(name);
      const field = this.formConfig()[row.entry];
      // Fields with `typedAs` need no maximum length, because that function already limits the length of the text.
      const maxLength = row.typedAs ? undefined : lengthOf(field, 'maxLength');
      return field?.show ? [{ ...row, name, field, control: this.mainForm().controls[name], maxLength }] : [];
    }),
  );

  /** Scrolls to the form and focuses its first field, the card number. */
  focusNumber(): void {
    const form = this.element.nativeElement;
    form.querySelector('input')?.focus({ preventScroll: true });
    form.querySelector('.card')?.scrollIntoView({ behavior: 'smooth', block: 'start' });
  }

  protected onInput(name: TextFieldName): void {
    // Check the security code again, because its valid length depends on the card number.
    if (name === 'creditCard') this.mainForm().controls.cvc.updateValueAndValidity();
  }

  protected onBlur(name: TextFieldName): void {
    if (name !== 'creditCard') return;
    const fields = { existing_card: 'no', ...CREDIT_CARDS_JOURNEY };
    this.tracking.segmentTrack('Credit Card Number Entered', fields);
  }

  protected onFlagForAutopaymentClick(): void {
    if (!this.mainForm().controls.setFlagForAutopayment.value) return;
    this.tracking.segmentTrack('Automatic Payment Checked', AUTOMATIC_PAYMENT_JOURNEY);
  }

  protected checkTermsConditions(): void {
    this.tracking.segmentTrack('TAC Clicked', {}, 'nobody');
    void this.cardTerms.open();
  }

  protected showVerifySection(): void {
    const form = this.mainForm();
    if (form.valid && this.isComplete()) this.submitted.emit(typedCardOf(form, this.config()));
  }
}
