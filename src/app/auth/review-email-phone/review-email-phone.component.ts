/*
 * Tells the user where the sign-in link was sent, with texts and a picture that depend on whether
 * the address is a phone number. The address is read once, when the page is created, and the
 * fields below it derive from it in order. The device's back button leads to the user name page
 * while this page is open.
 */
import { Component, computed, inject } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { isPhone } from '@core/accounts/phone-numbers';
import { SegmentService } from '@core/analytics/segment.service';
import { SignInPages } from '@core/names/routes';
import { linkSentHandOver } from '@core/ui/hand-overs';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData } from '@core/ui/page-entry';
import { AuthPageComponent } from '../auth-page/auth-page.component';
import { LoginTemplateService } from '../login-template.service';

/**
 * The keys also select the texts in the template's magicLinkConfirmation, so their unequal
 * capitals must stay.
 */
const pictures = { Phone: 'assets/imgs/message.png', email: 'assets/imgs/at.svg' };

/** Page that asks the user to open the sign-in link that was sent to their mail or phone. */
@Component({
  selector: 'kelda-review-email-phone',
  imports: [AuthPageComponent, TranslatePipe],
  templateUrl: './review-email-phone.component.html',
  styleUrl: './review-email-phone.component.scss',
})
export class ReviewEmailPhoneComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly navigator = inject(NavigatorService);
  private readonly platform = inject(Platform);
  private readonly segment = inject(SegmentService);
  private readonly templates = inject(LoginTemplateService);
  private backButton?: Subscription;

  protected readonly parent = SignInPages.userName;
  protected readonly address = pageData(linkSentHandOver)().email;
  private readonly kind = isPhone(this.address) ? 'Phone' : 'email';
  protected readonly texts = computed(() => this.templates.template()?.config?.magicLinkConfirmation?.[this.kind]);
  /**
   * An empty icon counts as missing, too, hence || and not ??. The built-in picture also shows
   * while the template is loading.
   */
  protected readonly picture = computed(() => this.texts()?.icon || pictures[this.kind]);
  protected readonly opensMail = this.kind === 'email' && !inject(LayoutService).isPlatformBrowser();

  ionViewWillEnter(): void {
    // Ionic's overlays and menu use higher priorities, so an open one reacts to the button first.
    this.backButton = this.platform.backButton.subscribeWithPriority(0, () => this.goToLoginPage());
  }

  ionViewWillLeave(): void {
    // The page may live on in Ionic's stack, where it would otherwise still answer the back button
    // for other pages.
    this.backButton?.unsubscribe();
  }

  protected goToLoginPage(): void {
    void this.navigator.backTo(this.parent);
  }

  protected async openEmail(): Promise<void> {
    // A truthy result means that the mail application has opened. Otherwise the toast asks the
    // user to look for the message themselves.
    if (await this.segment.openMail()) return;
    await this.alerts.showToast('No pudimos abrir tu correo. Busca nuestro mensaje en la aplicación que usas.');
  }
}
