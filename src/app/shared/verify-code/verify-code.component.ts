import { Component, computed, effect, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { failureText } from '@core/api/failure-text';

import { LoadingService } from '@core/ui/loading.service';
import { lengthOf, validatorsOf } from '@shared/forms/configured-field';
import type { CodeQuestion } from './code-question.service';

/** The modal of `CodeQuestionService`. */
@Component({
  selector: 'kelda-verify-code',
  imports: [IonButton, ReactiveFormsModule, TranslatePipe],
  templateUrl: './verify-code.component.html',
  styleUrl: './verify-code.component.scss',
})
export class VerifyCodeComponent {
  private readonly loading = inject(LoadingService);
  private readonly modals = inject(ModalController);

  readonly question = input.required<CodeQuestion<unknown>>();

  protected readonly config = computed(() => this.question().template.config ?? {});
  protected readonly field = computed(() => this.config().forms?.code);
  protected readonly maxLength = computed(() => lengthOf(this.field(), 'maxLength') ?? null);
  protected readonly codeInput = new FormControl('', { nonNullable: true });
  protected readonly isValid = toSignal(this.codeInput.statusChanges.pipe(map((status) => status === 'VALID')));
  /** A text or its key. */
  protected readonly banner = signal<{ type: 'success' | 'error'; text: string } | undefined>(undefined);

  constructor() {
    effect(() => {
      this.codeInput.setValidators(validatorsOf(this.field()));
      this.codeInput.updateValueAndValidity();
    });
  }

  protected async onSubmit(): Promise<void> {
    if (!this.isValid() || this.loading.isLoading()) return;
    const { submit, refusal = failureText, emptiesRefused } = this.question();
    this.banner.set(undefined);
    try {
      await this.loading.during('verify-code-1', () => submit(this.codeInput.value.trim()));
      this.close();
    } catch (failure) {
      if (emptiesRefused) this.codeInput.setValue('');
      this.banner.set({ type: 'error', text: refusal(failure) });
    }
  }

  protected async reSendCode(): Promise<void> {
    if (this.loading.isLoading()) return;
    const { resend, resendRefusal = () => 'SALDO_TRANSFER.RE_SEND_FAIL' } = this.question();
    this.codeInput.setValue('');
    this.banner.set(undefined);
    try {
      if (!(await this.loading.during('verify-code-5', resend))) return;
      this.banner.set({ type: 'success', text: 'SALDO_TRANSFER.RE_SEND_SUCCESS' });
    } catch (failure) {
      this.banner.set({ type: 'error', text: resendRefusal(failure) });
    }
  }

  protected close(): void {
    // It may be closing already.
    this.modals.dismiss().catch(() => undefined);
  }
}
