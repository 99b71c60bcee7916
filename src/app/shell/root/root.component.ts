import { Component, inject } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { TranslatePipe } from '@ngx-translate/core';
import { DeepLinkService } from '@core/links/deep-link.service';
import { Auth0Client } from '@core/session/auth0-client';
import { LayoutService } from '@core/ui/layout.service';
import { ReadingService } from '@core/ui/reading.service';
import { browserNameOf } from '@platform/browser-support';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { SideMenuComponent } from '../menu/side-menu.component';
import { AppCheckService } from '../start/app-check.service';
import { StartUp } from '../start/start-up.service';
import { OutageComponent } from './outage.component';
import { WaitingComponent } from './waiting.component';

/** The frame of every screen. */
@Component({
  selector: 'kelda-root',
  templateUrl: './root.component.html',
  styleUrl: './root.component.scss',
  imports: [IonApp, IonRouterOutlet, OutageComponent, SideMenuComponent, TranslatePipe, WaitingComponent],
})
export class RootComponent {
  protected readonly auth0 = inject(Auth0Client);
  protected readonly check = inject(AppCheckService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly links = inject(DeepLinkService);
  protected readonly menu = inject(ProfileMenuService);
  protected readonly reading = inject(ReadingService);
  protected readonly browserName = browserNameOf(navigator.userAgent);

  constructor() {
    inject(StartUp).begin();
  }
}
