/*
 * Shows a captcha picture beside the user name and asks the back end for a sign-in link once both
 * fields are valid. Entering the page loads a picture, and its request id is kept with it, because
 * the typed answer goes back together with that id. The rules for both fields come from the login
 * template, which may arrive after the page was built. A failed request shows an alert and loads
 * another picture, while a successful one leads to the page that tells the user to open the link.
 */
import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { combineLatest, map, startWith } from 'rxjs';
import { CountryService } from '@core/accounts/country.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { IdentityApiService } from '@core/api/identity-api.service';
import { UnusableAnswer, requireNotRefused } from '@core/api/verdict';
import { getFormValidatorsFromTemplateApi } from '@core/format/validators';
import { RouteNames, SignInPages } from '@core/names/routes';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { linkSentHandOver, loginHandOver, signUpHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { LoginBarComponent } from '../login-bar/login-bar.component';
import { LoginTemplateService } from '../login-template.service';
import { SignInFrameComponent } from '../sign-in-frame/sign-in-frame.component';
import { UserName } from '../user-name/user-name';
import { UserNameComponent } from '../user-name/user-name.component';

const login = { journey: 'login' };

/**
 * Adds the namespace to the markup of an SVG. Within a page an SVG needs none, so that the back end may leave it out, but
 * browsers don't show an image without it.
 */
const withNamespace = (markup: string): string =>
  markup.replace(/<svg(?![^>]*\sxmlns=)/, '$& xmlns="http://www.w3.org/2000/svg"');

/** Requests a sign-in link for the user. They type the text of a picture (captcha) first. */
@Component({
  selector: 'kelda-passwordless-captcha',
  imports: [LoginBarComponent, ReactiveFormsModule, SignInFrameComponent, UserNameComponent],
  providers: [UserName],
  templateUrl: './passwordless-captcha.component.html',
  styleUrl: './passwordless-captcha.component.scss',
})
export class PasswordlessCaptchaComponent implements ViewWillEnter, ViewWillLeave {
  private readonly api = inject(IdentityApiService);
  private readonly country = inject(CountryService);
  private readonly device = inject(DeviceIdentityService);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly templates = inject(LoginTemplateService);
  private readonly tracking = inject(TrackingService);
  /**
   * This component provides the instance itself, so what the user typed belongs to this page and
   * is dropped with it.
   */
  private readonly userName = inject(UserName);
  private readonly frame = viewChild.required(SignInFrameComponent);

  protected readonly parent = SignInPages.userName;
  protected readonly form = this.templates.linkForm;
  protected readonly send = computed(() => this.templates.template()?.config?.actions?.login);

  /**
   * Holds the request id and the picture of one answer together, so that the two can't get mixed
   * up. It is undefined until the first picture has come, and a failed refresh leaves the earlier
   * value in place.
   */
  private readonly picture = signal<{ requestId?: string | null; image?: string | null } | undefined>(undefined);
  /** Address of the captcha's picture. The picture is an SVG, which can't run scripts if it is shown as an image. */
  protected readonly pictureAddress = computed(() => {
    const markup = this.picture()?.image;
    // The markup must be encoded, because a "#" would otherwise start the fragment of the address
    // and cut the picture off there: the colour #333 becomes %23333. Without markup the result is
    // falsy and there is no address.
    return markup && `data:image/svg+xml;charset=utf-8,${encodeURIComponent(withNamespace(markup))}`;
  });
  protected readonly captcha = new FormControl('', { nonNullable: true });
  /**
   * combineLatest stays silent until both streams have emitted. The captcha's stream therefore
   * starts with an empty event, and the user name gets its first one from the setValue in the
   * constructor. Until then the signal is undefined, which validateCaptcha treats as invalid.
   */
  protected readonly isValid = toSignal(
    combineLatest([this.userName.control.events, this.captcha.events.pipe(startWith(undefined))]).pipe(
      map(() => this.userName.control.valid && this.captcha.valid),
    ),
  );

  constructor() {
    // Runs again whenever the template's form changes, so that rules that arrive late replace the
    // earlier ones.
    effect(() => {
      this.userName.rules.set(this.form()?.user?.validations);
      this.captcha.setValidators(getFormValidatorsFromTemplateApi(this.form()?.captcha?.validations));
      // setValidators doesn't check the present value again. This call does, and it also emits the
      // event from which isValid is worked out anew.
      this.captcha.updateValueAndValidity();
    });
    this.userName.control.setValue(pageData(loginHandOver)().email ?? '');
  }

  ionViewWillEnter(): void {
    // Load another captcha whenever the page is entered, because each one works only once.
    void this.refreshCaptcha(true);
  }

  ionViewWillLeave(): void {
    // Ionic can keep a page alive after the user has left it, so an old answer and an old alert
    // would still be there on return.
    this.captcha.reset();
    this.frame().hideAlert();
  }

  /**
   * Turns a failed request into an alert instead of rejecting, so that ionViewWillEnter needn't
   * wait for it. Only the load on entry goes untracked.
   */
  protected async refreshCaptcha(isFirst = false): Promise<void> {
    if (!isFirst) this.tracking.segmentTrack('Captcha Update Requested', login);
    this.captcha.reset();
    try {
      const device = { id: this.device.getDeviceId() };
      const answer = requireNotRefused(await this.api.getCaptcha({ device, appCountry: this.country.countryCode }));
      if (!answer) return;
      // Thrown into the catch below, so that an answer without a picture shows the same alert as a
      // failed request.
      if (!answer.body?.image) throw new UnusableAnswer('The captcha has no picture');
      this.picture.set(answer.body);
    } catch {
      this.showError();
    }
  }

  protected async validateCaptcha(): Promise<void> {
    if (!this.isValid() || this.loading.isLoading()) return;
    this.frame().hideAlert();
    this.tracking.segmentTrack('Captcha Validation Clicked', login);
    try {
      const sending = () => this.api.sendMagicLink(this.bodyOf(this.userName.normalized));
      // An empty answer ends the attempt quietly: no alert, no success event and no change of
      // page.
      if (!requireNotRefused(await this.loading.during('passwordless-captcha-1', sending))) return;
    } catch {
      this.track('Captcha Validation Failed', 'Passwordless Login Email Failed');
      this.showError();
      // The refresh doesn't hide the alert, so the user still sees why the picture changed.
      return this.refreshCaptcha();
    }
    this.track('Captcha Validation Succeeded', 'Passwordless Login Email Sent');
    const page = `${SignInPages.userName}/${RouteNames.reviewEmailPhone}`;
    // The field is called email but may hold a phone number. The next page tells them apart with
    // isPhone.
    await this.navigator.forward(page, linkSentHandOver.of({ email: this.userName.normalized }));
  }

  protected redirectToSignUpPage(): void {
    void this.navigator.forward(`/${RouteNames.signup}`, signUpHandOver.of({ email: this.userName.normalized }));
  }

  /**
   * Reads the captcha's id and answer at the moment of sending, so they belong to the picture on
   * display. Only phone numbers get the country code in front. The platform is used twice, once
   * plain and once behind "ott_".
   */
  private bodyOf(user: string): object {
    const { countryCode } = this.country;
    const platform = this.layout.getPlatform();
    return {
      username: this.userName.isPhone ? this.country.prependCountryCode(user) : user,
      device: { id: this.device.getDeviceId() },
      appCountry: countryCode,
      magicLink: { destinationAppUseCase: `ott_${platform}`, destinationAppCountry: countryCode, platform },
      captcha: { requestId: this.picture()?.requestId, answer: this.captcha.value },
    };
  }

  private showError(): void {
    this.frame().showAlert('error', 'LOGIN.CAPTCHA_ERROR_MESSAGE');
  }

  private track(...events: string[]): void {
    for (const event of events) this.tracking.segmentTrack(event, login);
  }
}
