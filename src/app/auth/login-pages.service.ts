/*
 * Prepares a sign-in page when it is shown and tidies up when it is left. The service keeps no
 * state of its own: the calling page passes in its own `SignInFrameComponent`, and the alerts
 * appear there. A page has to call `enter` and `leave` as a pair, with the same frame.
 */
import { Injectable, inject } from '@angular/core';
import { SegmentService } from '@core/analytics/segment.service';
import { RouteNames } from '@core/names/routes';
import { DataService } from '@core/session/data.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SignInRecordService } from '@core/session/sign-in-record.service';
import { SETTINGS } from '@core/settings';
import { currentLoggedInUser, isFromHeOTP } from '@core/storage/stored-keys';
import { loginHandOver, signUpHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { LoginTemplateService } from './login-template.service';
import type { SignInFrameComponent } from './sign-in-frame/sign-in-frame.component';

/** What the page for the user name and the one for the password both do when they are shown and left. */
@Injectable({ providedIn: 'root' })
export class LoginPagesService {
  private readonly dataService = inject(DataService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly record = inject(SignInRecordService);
  private readonly segment = inject(SegmentService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly templates = inject(LoginTemplateService);

  enter(frame: SignInFrameComponent): void {
    // A template that is already there is reused. Loading is not awaited, so the rest of `enter`
    // runs before the template arrives.
    if (!this.templates.template()) void this.templates.load();
    this.page.setPageTitle(PageTitles.login);
    this.segment.setPage({ name: 'Login Page', version: this.settings.appVersion });
    this.record.setAuthenticationProvider(undefined, 'norvoId', 'newSession');
    // Who signed in without a password and comes here signs in anew.
    if (isFromHeOTP.get()) void this.sessionEnd.clearSessionForSetPasswordFlow();

    // Another page can hand over a message when it opens this one. If nothing was handed over, the
    // empty object leaves both messages undefined and no alert appears.
    const { errorMessage, successMessage } = this.navigator.received(loginHandOver) ?? {};
    if (errorMessage) frame.showAlert('error', errorMessage);
    if (successMessage) frame.showAlert('success', successMessage);
  }

  leave(frame: SignInFrameComponent): void {
    frame.hideAlert();
    // Runs on every leave, whether or not the user signed in, so code that needs this stored value
    // must read it before the page is left.
    currentLoggedInUser.remove();
  }

  async signUp(email: string): Promise<void> {
    await this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email }));
  }
}
