import { Component, type OnInit, computed, effect, inject, input, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of, switchMap } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import { listOf } from '@core/format/values';
import type { BackendField, ListOf } from '@core/records/backend';
import { LoadingService } from '@core/ui/loading.service';
import { secondsLeft } from '@core/ui/seconds-left';
import { AutoCompleteComponent } from '@shared/auto-complete/auto-complete.component';
import { lengthOf, requiredField, validatorsOf } from '@shared/forms/configured-field';
import { type TextFormat, TypedAsDirective } from '@shared/forms/typed-as.directive';
import { upTo } from '@shared/forms/typed-digits';
import type { ShownQuestion } from './code-question.service';

/**
 * Modal that asks for a one-time code, a PIN or the phone number of a wallet account. `CodeQuestionService` opens it.
 */
@Component({
  selector: 'kelda-verify-code',
  imports: [AutoCompleteComponent, IonButton, ReactiveFormsModule, TranslatePipe, TypedAsDirective],
  templateUrl: './verify-code.component.html',
  styleUrl: './verify-code.component.scss',
})
export class VerifyCodeComponent implements OnInit {
  private readonly loading = inject(LoadingService);
  private readonly modals = inject(ModalController);

  readonly question = input.required<ShownQuestion>();

  protected readonly config = computed(() => this.question().template.config ?? {});
  protected readonly field = computed(() => {
    const { code, otp } = this.config().forms ?? {};
    return otp?.show ? code : requiredField(code, 'VERIFY_CODE.TEXTLABEL');
  });
  /**
   * Phone numbers of wallet accounts, from which the user chooses the one that pays. If there are none, the dialog
   * shows a text field for a phone number or a code.
   */
  protected readonly options = computed(() => listOf(this.field()?.options as ListOf<string>));

  protected readonly initial = computed(() => {
    const { initial = '' } = this.question();
    return this.options().length && !this.options().includes(initial) ? '' : initial;
  });

  protected readonly form = new FormGroup({
    codeInput: new FormControl('', { nonNullable: true }),
    otpInput: new FormControl('', { nonNullable: true }),
  });
  protected readonly isValid = toSignal(this.form.statusChanges.pipe(map((status) => status === 'VALID')));
  protected readonly inputs = computed(() => {
    const isCodeShown = this.options().length === 0 && (!this.isExpired() || this.question().orderAgain);
    const code = isCodeShown ? textFieldOf('codeInput', this.field(), '000000') : [];
    const { typedAs } = this.question();
    // If `typedAs` is set, the field takes an account number, not a code. Remove its maximum length, because browsers
    // would cut a pasted number before it is formatted.
    const shaped = typedAs
      ? code.map((field) => ({ ...field, typedAs, maxLength: null, autocomplete: 'tel-national' }))
      : code;
    return [...textFieldOf('otpInput', this.config().forms?.otp), ...shaped];
  });

  private readonly remainingSeconds = toSignal(
    toObservable(this.field).pipe(
      switchMap((field) => {
        const minutes = field?.timerDuration?.show ? Number(field.timerDuration.value) : 0;
        return minutes > 0 ? secondsLeft(minutes * 60) : of(undefined);
      }),
    ),
  );
  protected readonly isExpired = computed(() => this.remainingSeconds() === 0);
  /**
   * Time for which the code is still valid. Shown as "4:05" if the user can request a new code. Otherwise shown in
   * whole minutes, and in seconds during the last minute.
   */
  protected readonly timeLeft = computed(() => {
    const seconds = this.remainingSeconds();
    if (!seconds) return undefined;
    if (this.question().orderAgain) return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
    return seconds > 60 ? `${Math.ceil(seconds / 60)} min` : `${seconds} seg`;
  });

  /** Message above the field, such as the reason why a code was refused. It is a text or its translation key. */
  protected readonly banner = signal<{ type: 'success' | 'error'; text: string } | undefined>(undefined);

  constructor() {
    effect(() => {
      const { codeInput, otpInput } = this.form.controls;
      const { countedText } = this.question();
      codeInput.setValidators(
        this.options().length ? Validators.required : validatorsOf(this.field(), { countedText }),
      );
      otpInput.setValidators(validatorsOf(this.config().forms?.otp));
      codeInput.updateValueAndValidity();
      otpInput.updateValueAndValidity();
    });
  }

  ngOnInit(): void {
    this.form.controls.codeInput.setValue(this.initial());
  }

  protected async onSubmit(): Promise<void> {
    if (!this.isValid() || this.isExpired() || this.loading.isLoading()) return;
    const { submit, refusal = failureText, emptiesRefused } = this.question();
    const { codeInput, otpInput } = this.form.getRawValue();
    this.banner.set(undefined);
    try {
      await this.loading.during('verify-code-1', () => submit(codeInput.trim(), otpInput.trim() || undefined));
      this.close();
    } catch (failure) {
      if (emptiesRefused) this.form.reset();
      this.banner.set({ type: 'error', text: refusal(failure) });
    }
  }

  protected async reSendCode(): Promise<void> {
    const { resend } = this.question();
    if (!resend || this.loading.isLoading()) return;
    this.form.reset();
    this.banner.set(undefined);
    try {
      if (!(await this.loading.during('verify-code-5', resend))) return;
      this.banner.set({ type: 'success', text: 'SALDO_TRANSFER.RE_SEND_SUCCESS' });
    } catch (failure) {
      this.tellNoCode(failure);
    }
  }

  /** Creates a new order, which sends the customer a new code. Then closes the modal, which asks for the old code. */
  protected async reSendOTP(): Promise<void> {
    const { orderAgain } = this.question();
    if (!orderAgain || this.loading.isLoading()) return;
    this.banner.set(undefined);
    try {
      await this.loading.during('verify-code-8', orderAgain);
      this.close();
    } catch (failure) {
      this.tellNoCode(failure);
    }
  }

  protected close(): void {
    // Closing fails if the modal is already closing, so ignore the failure.
    this.modals.dismiss().catch(() => undefined);
  }

  private tellNoCode(failure: unknown): void {
    const { resendRefusal = () => 'SALDO_TRANSFER.RE_SEND_FAIL' } = this.question();
    this.banner.set({ type: 'error', text: resendRefusal(failure) });
  }
}

function textFieldOf(id: 'codeInput' | 'otpInput', field: BackendField | null | undefined, placeholder = '') {
  if (!field?.show) return [];
  // Use a telephone field instead of a number field, because browsers ignore the maximum length of number fields.
  const type = !field.type || field.type === 'number' ? 'tel' : field.type;
  const isPin = type === 'password';
  const length = lengthOf(field, 'maxLength');
  // Limit the length of numeric codes with `typedAs`, not with `maxLength`: if a copied code contains blanks, browsers
  // would cut off its last digits.
  const isOfDigits = field.type === 'number' || field.type === 'tel';
  return [
    {
      id,
      type,
      label: field.label || 'VERIFY_CODE.TEXTLABEL',
      placeholder: field.placeholder || (isPin ? '' : placeholder),
      autocomplete: isPin ? 'off' : 'one-time-code',
      maxLength: isOfDigits ? null : (length ?? null),
      typedAs: isOfDigits ? (upTo(length ?? Infinity) as TextFormat) : undefined,
    },
  ];
}
