import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular';
import { getJourneyForSegmentTrack } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { DataService } from '@core/session/data.service';
import { loginHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { LoginBarComponent } from '../login-bar/login-bar.component';
import { LoginPagesService } from '../login-pages.service';
import { LoginTemplateService } from '../login-template.service';
import { SignInFrameComponent } from '../sign-in-frame/sign-in-frame.component';
import { UserName } from '../user-name/user-name';
import { UserNameComponent } from '../user-name/user-name.component';

/** Asks who signs in, and how: with a password, or by a link that is sent. */
@Component({
  selector: 'kelda-login',
  templateUrl: './login.component.html',
  styleUrl: '../login-form.scss',
  imports: [LoginBarComponent, SignInFrameComponent, UserNameComponent],
  providers: [UserName],
})
export class LoginComponent implements ViewDidEnter, ViewWillLeave {
  private readonly dataService = inject(DataService);
  private readonly navigator = inject(NavigatorService);
  private readonly templates = inject(LoginTemplateService);
  private readonly tracking = inject(TrackingService);
  private readonly frame = viewChild.required(SignInFrameComponent);
  private readonly userNameField = viewChild.required(UserNameComponent);
  protected readonly pages = inject(LoginPagesService);
  protected readonly userName = inject(UserName);

  protected readonly ways = computed(() => this.templates.template()?.config?.actions?.secureLogin);
  protected readonly parent = `/${RouteNames.loginMethod}`;

  private readonly isShown = signal(false);

  constructor() {
    void this.userName.recall();
    effect(() => {
      if (this.isShown()) this.userNameField().focus();
    });
  }

  ionViewDidEnter(): void {
    this.pages.enter(this.frame());
    this.isShown.set(true);
  }

  ionViewWillLeave(): void {
    this.pages.leave(this.frame());
    this.isShown.set(false);
  }

  protected async navigateToEmailPass(): Promise<void> {
    if (!this.userName.check()) return;
    const email = this.userName.control.value;
    await this.navigator.forward(
      `/${RouteNames.loginMethod}/${RouteNames.loginEmailPass}`,
      loginHandOver.of({ email }),
    );
  }

  protected async navigateToReviewEmailPhone(): Promise<void> {
    if (!this.userName.check()) return;
    this.tracking.segmentTrack('Passwordless Login Link Selected', [getJourneyForSegmentTrack('login')]);
    this.dataService.typedUserName.set(this.userName.sent);
    await this.navigator.forward(
      `/${RouteNames.loginMethod}/${RouteNames.login}/${RouteNames.passwordlessCaptcha}`,
      loginHandOver.of({ email: this.userName.sent }),
    );
  }
}
