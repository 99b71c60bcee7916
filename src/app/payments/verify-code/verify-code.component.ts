/*
 * The caller passes in the template and two functions, and this modal runs them while it keeps the
 * input, its validity and one banner. The validators follow the template through an effect, and
 * `isValid` follows the control's status. Submitting and resending both go through the loading
 * service and are ignored while it reports loading, so one can't start during the other. A
 * successful submit closes the modal, while resending leaves it open.
 */
import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import type { CodeTemplate } from '@core/records/orders';
import { LoadingService } from '@core/ui/loading.service';
import { lengthOf, validatorsOf } from '@shared/forms/configured-field';

/** Asks for a one-time code in the middle of another flow, which says what the code is for and what it does. */
@Component({
  selector: 'kelda-verify-code',
  imports: [IonButton, ReactiveFormsModule, TranslatePipe],
  templateUrl: './verify-code.component.html',
  styleUrl: './verify-code.component.scss',
})
export class VerifyCodeComponent {
  private readonly loading = inject(LoadingService);
  private readonly modals = inject(ModalController);

  readonly template = input.required<CodeTemplate>();
  /** Does what the code confirms. A refusal is shown, and another code may follow; else the modal closes. */
  readonly submit = input.required<(code: string) => Promise<unknown>>();
  readonly resend = input.required<() => Promise<unknown>>();

  protected readonly config = computed(() => this.template().config ?? {});
  protected readonly field = computed(() => this.config().forms?.code);
  protected readonly maxLength = computed(() => lengthOf(this.field(), 'maxLength') ?? null);
  protected readonly codeInput = new FormControl('', { nonNullable: true });
  /**
   * Undefined until the control first emits a status, which `onSubmit` treats as not valid.
   */
  protected readonly isValid = toSignal(this.codeInput.statusChanges.pipe(map((status) => status === 'VALID')));
  /** A text or its key. */
  protected readonly banner = signal<{ type: 'success' | 'error'; text: string } | undefined>(undefined);

  constructor() {
    // Runs again when the template changes the field.
    effect(() => {
      this.codeInput.setValidators(validatorsOf(this.field()));
      // Setting validators doesn't check the present value. This call does, and the status it
      // emits also gives `isValid` its first value.
      this.codeInput.updateValueAndValidity();
    });
  }

  protected async onSubmit(): Promise<void> {
    if (!this.isValid() || this.loading.isLoading()) return;
    this.banner.set(undefined);
    try {
      // Spaces around the code are dropped, so " 1234 " is submitted as "1234".
      await this.loading.during('verify-code-1', () => this.submit()(this.codeInput.value.trim()));
      this.close();
    } catch (failure) {
      this.banner.set({ type: 'error', text: failureText(failure) });
    }
  }

  protected async reSendCode(): Promise<void> {
    if (this.loading.isLoading()) return;
    // The old entry is cleared before the request starts, so it stays cleared even if resending
    // fails.
    this.codeInput.setValue('');
    try {
      // A falsy result shows neither success nor failure and leaves the banner as it was.
      if (!(await this.loading.during('verify-code-5', this.resend()))) return;
      this.banner.set({ type: 'success', text: 'SALDO_TRANSFER.RE_SEND_SUCCESS' });
    } catch {
      this.banner.set({ type: 'error', text: 'SALDO_TRANSFER.RE_SEND_FAIL' });
    }
  }

  protected close(): void {
    // It may be closing already.
    this.modals.dismiss().catch(() => undefined);
  }
}
