/*
 * Checks the user name and password, signs in through `PasswordSignInService` and shows a failure
 * beside the form. `UserName` is provided here and shared with the `LoginSheetComponent` inside
 * the page, which handles the user name field, the alerts and the focus. The password control
 * belongs to this component and takes its rules from the loaded template. The page has to forward
 * Ionic's enter and leave hooks to the sheet.
 */
import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { getFormValidatorsFromTemplateApi } from '@core/format/validators';
import { SignInPages } from '@core/names/routes';
import { rememberCheck } from '@core/storage/stored-keys';
import { loginHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PasswordComponent } from '@shared/password/password.component';
import { map, merge } from 'rxjs';
import { ForgottenPasswordService } from '../forgotten-password.service';
import { LoginSheetComponent } from '../login-sheet/login-sheet.component';
import { LoginTemplateService } from '../login-template.service';
import { PasswordSignInService } from '../password-sign-in.service';
import { UserName } from '../user-name/user-name';

/** Signs in with an e-mail address or phone number, and a password. */
@Component({
  selector: 'kelda-login-password',
  templateUrl: './login-password.component.html',
  styleUrl: './login-password.component.scss',
  imports: [LoginSheetComponent, PasswordComponent, TranslatePipe],
  providers: [UserName],
})
export class LoginPasswordComponent implements ViewDidEnter, ViewWillLeave {
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly passwordSignIn = inject(PasswordSignInService);
  private readonly templates = inject(LoginTemplateService);
  private readonly translate = inject(TranslateService);
  private readonly sheet = viewChild.required(LoginSheetComponent);
  protected readonly passwordField = viewChild(PasswordComponent);
  protected readonly field = computed(() => this.templates.form()?.password);
  protected readonly forgottenPassword = inject(ForgottenPasswordService);
  protected readonly userName = inject(UserName);

  protected readonly actions = computed(() => this.templates.template()?.config?.actions);
  protected readonly parent = SignInPages.userName;
  protected readonly isWeb = this.layout.isPlatformBrowser();
  /**
   * Starting value only: later changes go to the stored `rememberCheck`, which `signIn` reads. The
   * initializer also writes that key and needs `layout`, so it must stay below it.
   */
  protected readonly isRemembered = this.initialRemember();

  /**
   * Because it is non-nullable, `reset()` brings back an empty text instead of null, so the value
   * is a string throughout.
   */
  protected readonly password = new FormControl('', { nonNullable: true });
  protected readonly isPasswordValid = toSignal(this.password.events.pipe(map(() => this.password.valid)));
  /** True after a failed sign-in, until the user changes a field. */
  protected readonly hasFailed = signal(false);

  /**
   * A failed sign-in takes precedence over the hint about an incomplete password.
   */
  protected readonly problem = computed(() => {
    if (this.hasFailed()) return this.translate.instant('AUTH.LOGIN_ERROR');
    return this.isPasswordMissing() ? 'Escribe tu contraseña completa.' : undefined;
  });
  /**
   * The hint waits until the field is both touched and changed, so it does not greet the user on a
   * fresh page. `checkPassword` sets both marks, so pressing the button brings it up for an
   * invalid password.
   */
  private readonly isPasswordMissing = toSignal(
    this.password.events.pipe(map(({ source }) => source.invalid && source.touched && source.dirty)),
  );

  /** True if the user has typed their user name on the previous page. */
  protected readonly isNameKnown: boolean;

  constructor() {
    // A name from the previous page wins over a remembered one; the lookup in `fillInKnownName`
    // starts only if none was handed over.
    const { email } = this.navigator.received(loginHandOver) ?? {};
    this.isNameKnown = Boolean(email);
    if (email) this.userName.control.setValue(email);
    else void this.userName.fillInKnownName();

    merge(this.userName.control.valueChanges, this.password.valueChanges)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.hasFailed.set(false));

    // The template may arrive after the page was created, so the rules are set again whenever the
    // field changes. `setValidators` does not check the current value by itself; without the
    // second call the control would keep its old validity.
    effect(() => {
      this.password.setValidators(getFormValidatorsFromTemplateApi(this.field()?.validations));
      this.password.updateValueAndValidity();
    });
  }

  ionViewDidEnter(): void {
    this.sheet().enter();
  }

  ionViewWillLeave(): void {
    this.sheet().leave();
    // Clears the typed password, since Ionic may keep the page alive. The reset also emits a value
    // change, which sets `hasFailed` back to false.
    this.password.reset();
  }

  protected onRememberCheckChange(isRemembered: boolean): void {
    // Stores 'false' instead of removing the key, because `signIn` takes a missing key as consent
    // to remember the name.
    rememberCheck.set(isRemembered ? 'true' : 'false');
  }

  protected async onNextPress(): Promise<void> {
    // The array makes both checks run, so both fields can show their problems at once; `&&` would
    // stop at the first. A press while something is loading is ignored, which prevents a second
    // sign-in.
    const isComplete = [this.userName.validate(), this.checkPassword()].every(Boolean);
    if (!isComplete || this.loading.isLoading()) return;
    await this.loading.during('login-2', () => this.signIn());
  }

  private async signIn(): Promise<void> {
    const end = await this.passwordSignIn.signIn(this.userName, this.password.value, rememberCheck.get() !== 'false');
    // Any end other than 'failed' leaves the flag false, so no error is shown here for it.
    this.hasFailed.set(end === 'failed');
  }

  private checkPassword(): boolean {
    this.password.markAsDirty();
    this.password.markAsTouched();
    // The separate test for an empty text is needed because many Angular validators, such as the
    // one for patterns, accept an empty value.
    return this.password.valid && this.password.value !== '';
  }

  /**
   * Returns whether the app remembers the user name. On phones it always does. On computers, which others may use, it
   * does only if the user has chosen so.
   */
  private initialRemember(): boolean {
    // Phones overwrite the stored value each time. On a computer a missing value becomes 'false',
    // while a stored 'true' is kept and returned as true.
    if (!this.layout.isPlatformDesktop()) rememberCheck.set('true');
    else if (!rememberCheck.get()) rememberCheck.set('false');
    return rememberCheck.get() === 'true';
  }
}
