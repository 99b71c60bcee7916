import { Component, computed, effect, inject, input, output, signal, viewChild } from '@angular/core';
import { SegmentService } from '@core/analytics/segment.service';
import { RouteNames } from '@core/names/routes';
import { isInPasswordFlow } from '@core/session/password-flow';
import { SessionEndService } from '@core/session/session-end.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import { currentLoggedInUser } from '@core/storage/stored-keys';
import { loginHandOver, signUpHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { LoginBarComponent } from '../login-bar/login-bar.component';
import { LoginTemplateService } from '../login-template.service';
import { SignInFrameComponent } from '../sign-in-frame/sign-in-frame.component';
import { UserName } from '../user-name/user-name';
import { UserNameComponent } from '../user-name/user-name.component';

/**
 * Form that begins with the user name. The page that contains it provides `UserName`, adds the rest of the form, and
 * calls `enter` and `leave` when it is shown and left.
 */
@Component({
  selector: 'kelda-login-sheet',
  templateUrl: './login-sheet.component.html',
  styleUrl: './login-sheet.component.scss',
  imports: [LoginBarComponent, SignInFrameComponent, UserNameComponent],
})
export class LoginSheetComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly record = inject(SignInRecordService);
  private readonly segment = inject(SegmentService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly templates = inject(LoginTemplateService);
  private readonly userName = inject(UserName);
  private readonly frame = viewChild.required(SignInFrameComponent);
  private readonly userNameField = viewChild(UserNameComponent);
  protected readonly field = computed(() => this.templates.form()?.user);

  /** Page that the back button opens if the app was started on this page. */
  readonly parent = input.required<string>();
  /** Field that gets the focus when the page opens. If it is undefined, the field for the user name gets it. */
  readonly firstField = input<{ focus(): void }>();
  readonly submitted = output();

  private readonly isShown = signal(false);

  constructor() {
    effect(() => {
      if (this.isShown()) (this.firstField() ?? this.userNameField())?.focus();
    });
    effect(() => this.userName.rules.set(this.field()?.validations));
  }

  enter(): void {
    if (!this.templates.template()) void this.templates.load();
    this.segment.setPage({ name: 'Login Page', version: this.settings.appVersion });
    this.record.setAuthenticationProvider(undefined, 'norvoId', 'newSession');
    // End the session of a user who signed in without a password, because they sign in again on this page.
    if (isInPasswordFlow()) void this.sessionEnd.clearSessionForSetPasswordFlow();

    const { errorMessage, successMessage } = this.navigator.received(loginHandOver) ?? {};
    if (errorMessage) this.frame().showAlert('error', errorMessage);
    if (successMessage) this.frame().showAlert('success', successMessage);
    this.isShown.set(true);
  }

  leave(): void {
    this.frame().hideAlert();
    currentLoggedInUser.remove();
    this.isShown.set(false);
  }

  protected async redirectToSignUpPage(): Promise<void> {
    await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email: this.userName.normalized }));
  }
}
