import { Component, ElementRef, computed, effect, inject, input, output, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EventsService } from '@core/events/events.service';
import type { AlertKind } from '@core/events/event-emit.service';
import { injectLater } from '@core/inject-later';
import { SETTINGS } from '@core/settings';
import { AlertComponent } from '@shared/alert/alert.component';
import { KeldaSrcsetDirective } from '@shared/srcset/srcset.directive';
import { filter } from 'rxjs';
import { LoginTemplateService } from '../login-template.service';
import { SocialLoginComponent } from '../social-login/social-login.component';

/**
 * Frame of the sign-in pages: banner, logo and sign-up link. Shows a placeholder until the back end has sent the
 * template of these pages. If the template can't be loaded, shows a button to try again.
 */
@Component({
  selector: 'kelda-sign-in-frame',
  templateUrl: './sign-in-frame.component.html',
  styleUrl: './sign-in-frame.component.scss',
  imports: [AlertComponent, KeldaSrcsetDirective, SocialLoginComponent, TranslatePipe],
  host: { '[class.bare]': 'isBare()' },
})
export class SignInFrameComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  private readonly socialSignIn = injectLater(() =>
    import('../social-login/social-sign-in.service').then((m) => m.SocialSignInService),
  );
  private readonly translate = inject(TranslateService);
  private readonly keldaAlertComponent = viewChild.required(AlertComponent);
  protected readonly templates = inject(LoginTemplateService);
  protected readonly settings = inject(SETTINGS);

  readonly heading = input.required<string>();
  readonly showTermsAndCondition = input(true);
  /** True if the frame shows only its banner, because the page provides all other content. */
  readonly isBare = input(false);
  readonly signupClicked = output();

  protected readonly logo = computed(() => this.templates.template()?.config?.logo);

  constructor() {
    inject(EventsService)
      .on('social_login_failure')
      .pipe(
        // Show the failure of a social login only on the open page, because pages that are hidden below it receive the
        // event, too.
        filter(() => !this.host.nativeElement.closest('.ion-page-hidden')),
        takeUntilDestroyed(),
      )
      .subscribe((message) => this.showAlert('error', message || 'MOBILE_VERIFICATION.JWT_ERROR'));
    effect(() => {
      const failure = this.templates.failure();
      untracked(() => (failure ? this.showAlert('error', failure) : this.hideAlert()));
    });
  }

  protected async doGoogleAuthentication(): Promise<void> {
    this.hideAlert();
    await (await this.socialSignIn()).doGoogleAuthentication();
  }

  protected async doFaceBookAuthentication(): Promise<void> {
    this.hideAlert();
    await (await this.socialSignIn()).doFaceBookAuthentication();
  }

  /** Shows a text, or the text of a translation key, in the banner. */
  showAlert(type: AlertKind, text: string): void {
    this.keldaAlertComponent().show(type, this.translate.instant(text));
  }

  hideAlert(): void {
    this.keldaAlertComponent().hideAlert();
  }
}
