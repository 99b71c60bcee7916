import { Component, booleanAttribute, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { switchMap, tap } from 'rxjs';
import type { SignUpForm } from '@core/records/cards';
import { AlertsService } from '@core/ui/alerts.service';
import { PasswordComponent } from '@shared/password/password.component';
import { StoredMethodsService } from './stored-methods.service';
import { cardLayout, configuredLayout } from './password-layout';

/**
 * Asks the user of a session without a password whether to store the card or account, and for the new password that
 * this requires. The surrounding page can submit its form while `isValid` is true, and calls `register` before it goes
 * on:
 *
 *     <kelda-password-registration-he />
 *
 *     if (await this.newPassword().register(fullName)) this.pay();
 */
@Component({
  selector: 'kelda-password-registration-he',
  imports: [PasswordComponent, TranslatePipe],
  templateUrl: './password-registration-he.component.html',
  styleUrl: './password-registration-he.component.scss',
})
export class PasswordRegistrationHeComponent {
  private readonly alerts = inject(AlertsService);
  private readonly storedMethods = inject(StoredMethodsService);
  private readonly translate = inject(TranslateService);

  /**
   * Texts and rules that the back end sends for storing an account at a bank or wallet, and for the new password that
   * this requires. If they are missing, the app uses its own texts, which are about storing a card.
   */
  readonly signUpForm = input<SignUpForm | null>();
  /** True if the card is stored in any case, so that the user can't choose. */
  readonly isMandatory = input(false, { transform: booleanAttribute });

  protected readonly layout = computed(() => {
    const form = this.signUpForm();
    return form ? configuredLayout(form) : cardLayout(this.isMandatory());
  });
  protected readonly number = this.storedMethods.ownNumber();
  protected readonly password = computed(() => {
    const { password } = this.layout();
    return new FormControl('', { nonNullable: true, validators: password?.validators });
  });
  private readonly change = toSignal(
    toObservable(this.password).pipe(
      switchMap(({ valueChanges }) => valueChanges),
      tap(() => this.setPasswordError.set(false)),
    ),
  );

  /** True if the user wants to store the card or account. */
  readonly storesMethod = linkedSignal(() => this.layout().storesMethod);
  /** True once the password is set. */
  protected readonly isPasswordSet = signal(false);
  private readonly setPasswordError = signal(false);
  private readonly asksForPassword = computed(
    () => this.storesMethod() && !this.isPasswordSet() && this.layout().password !== undefined,
  );

  readonly isValid = computed(() => {
    this.change();
    return !this.asksForPassword() || this.password().valid;
  });
  protected readonly problem = computed(() => {
    this.change();
    if (this.setPasswordError()) return 'AUTH.LOGIN_ERROR';
    return this.password().dirty && this.password().invalid ? 'SETPASSWORD.PASSWORD_CRITERIA_TEXT' : undefined;
  });

  /**
   * Sets the new password. Returns true if the surrounding page may go on, because the password is set or none was
   * needed. Returns false if the user doesn't enter the one-time code that confirms the password, or if the back end
   * refuses the password; this component then shows why.
   */
  async register(fullName = ''): Promise<boolean> {
    const { value: password, valid } = this.password();
    if (!this.asksForPassword() || (valid && !password)) return true;
    if (!valid) return false;
    try {
      this.isPasswordSet.set(await this.storedMethods.setFirstPassword(password, fullName));
    } catch {
      this.setPasswordError.set(true);
    }
    return this.isPasswordSet();
  }

  protected showInfoMsg(): void {
    const text = (key: string): string => this.translate.instant(`SETPASSWORD.${key}`);
    const close = { text: 'CERRAR', role: 'cancel' };
    void this.alerts.presentCustomAlert(text('HE_SAVECARD_TITLE'), text('SAVECARD_MESSAGE'), [close]);
  }
}
