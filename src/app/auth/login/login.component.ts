import { Component, computed, inject, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames, SignInPages } from '@core/names/routes';
import { SignInWayService } from '@core/state/sign-in-way.service';
import { loginHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { LoginSheetComponent } from '../login-sheet/login-sheet.component';
import { isOffered } from '@core/format/values';
import { LoginTemplateService } from '../login-template.service';
import { UserName } from '../user-name/user-name';

/** Page that asks for the user name, and whether to sign in with a password or by a sign-in link. */
@Component({
  selector: 'kelda-login',
  templateUrl: './login.component.html',
  styleUrl: './login.component.scss',
  imports: [LoginSheetComponent, TranslatePipe],
  providers: [UserName],
})
export class LoginComponent implements ViewDidEnter, ViewWillLeave {
  private readonly signInWay = inject(SignInWayService);
  private readonly navigator = inject(NavigatorService);
  private readonly templates = inject(LoginTemplateService);
  private readonly tracking = inject(TrackingService);
  private readonly sheet = viewChild.required(LoginSheetComponent);
  protected readonly userName = inject(UserName);

  protected readonly signInWays = computed(() => this.templates.template()?.config?.actions?.secureLogin);
  protected readonly isByPassword = computed(() => {
    const { password, magicLinkLogin } = this.signInWays() ?? {};
    return password?.show || (!magicLinkLogin?.show && isOffered(password));
  });
  protected readonly parent = SignInPages.methods;

  constructor() {
    void this.userName.fillInKnownName();
  }

  ionViewDidEnter(): void {
    this.sheet().enter();
  }

  ionViewWillLeave(): void {
    this.sheet().leave();
  }

  protected async navigateToEmailPass(): Promise<void> {
    if (!this.userName.validate()) return;
    const email = this.userName.control.value;
    await this.navigator.forward(SignInPages.password, loginHandOver.of({ email }));
  }

  protected async navigateToReviewEmailPhone(): Promise<void> {
    if (!this.userName.validate()) return;
    this.tracking.segmentTrack('Passwordless Login Link Selected', { journey: 'login' });
    this.signInWay.setUserName(this.userName.normalized);
    await this.navigator.forward(
      `${SignInPages.userName}/${RouteNames.passwordlessCaptcha}`,
      loginHandOver.of({ email: this.userName.normalized }),
    );
  }
}
