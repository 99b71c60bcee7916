import { Component, booleanAttribute, inject, input, output } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { EventsService } from '@core/events/events.service';
import { EXPRESS_LOGIN_BACK_CLICKED } from '@core/names/routes';
import { SessionEndService } from '@core/session/session-end.service';
import { clearStoredValues } from '@core/storage/stored-value';
import { LayoutService } from '@core/ui/layout.service';
import { PageService } from '@core/ui/page.service';
import { SingleTapDirective } from '../single-tap/single-tap.directive';

/** Back button at the top of desktop pages, whose header has no arrow. */
@Component({
  selector: 'kelda-navigate-web-back',
  imports: [SingleTapDirective],
  template: `
    <button type="button" keldaSingleTap [id]="buttonId()" class="link-button" (click)="backClicked()">
      <img src="assets/imgs/web-back.png" alt="" />
      REGRESAR
    </button>
  `,
})
export class NavigateWebBackComponent {
  private readonly events = inject(EventsService);
  private readonly layout = inject(LayoutService);
  private readonly navigation = inject(NavController);
  private readonly page = inject(PageService);
  private readonly platform = inject(Platform);
  private readonly sessionEnd = inject(SessionEndService);

  /** If true, the button only emits `actionOnBackClick`, and the page decides which page opens. */
  readonly canDisableBackRedirection = input(false, { transform: booleanAttribute });
  readonly previousRoute = input<string>();
  readonly buttonId = input('backClickedBtn');
  /**
   * If true, the button signs the user out: they signed in through Auth0, but must complete this page before they can
   * use the app.
   */
  readonly auth0User = input(false, { transform: booleanAttribute });
  readonly actionOnBackClick = output<void>();

  protected backClicked(): void {
    const route = this.previousRoute();
    if (this.canDisableBackRedirection()) {
      this.actionOnBackClick.emit();
    } else if (this.auth0User()) {
      this.clearAuth0Session();
    } else if (route === EXPRESS_LOGIN_BACK_CLICKED) {
      void this.sessionEnd.clearSession({ sessionExpired: true, skipUserTypeChoice: true });
    } else if (route) {
      void this.navigation.navigateBack(route);
    } else {
      this.events.publish('hide_alert_component');
      this.page.navigateBack();
    }
  }

  private clearAuth0Session(): void {
    if (this.layout.isIOS() && this.platform.is('ipad')) {
      clearStoredValues();
      this.page.navigateBack();
    } else {
      void this.sessionEnd.logout();
    }
  }
}
