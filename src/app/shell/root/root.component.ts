import { NgComponentOutlet } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { IonApp } from '@ionic/angular/ion-app';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { TranslatePipe } from '@ngx-translate/core';
import { DeepLinkService } from '@core/links/deep-link.service';
import { Auth0Client } from '@core/session/auth0-client';
import { lateComponent } from '@core/ui/lazy-code';
import { LayoutService } from '@core/ui/layout.service';
import { ReadingService } from '@core/ui/reading.service';
import { browserNameOf } from '@platform/browser-support';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { AppCheckService } from '../start/app-check.service';
import { StartUp } from '../start/start-up.service';

/** Milliseconds after the start at which the code of the outage page is loaded. */
const OUTAGE_LOAD_DELAY = 5000;

/**
 * Root component. It contains all pages, the side menu, and the layers that cover the whole app, such as the page for a
 * lost connection.
 */
@Component({
  selector: 'kelda-root',
  templateUrl: './root.component.html',
  styleUrl: './root.component.scss',
  imports: [IonApp, IonRouterOutlet, NgComponentOutlet, TranslatePipe],
})
export class RootComponent {
  protected readonly auth0 = inject(Auth0Client);
  protected readonly check = inject(AppCheckService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly links = inject(DeepLinkService);
  protected readonly menu = inject(ProfileMenuService);
  protected readonly reading = inject(ReadingService);
  protected readonly browserName = browserNameOf(navigator.userAgent);

  protected readonly waiting = lateComponent(
    () => import('./waiting.component').then((m) => m.WaitingComponent),
    this.reading.isReading,
    () => undefined,
  );
  protected readonly sideMenu = lateComponent(
    () => import('../menu/side-menu.component').then((m) => m.SideMenuComponent),
    this.menu.isOpen,
  );
  /**
   * True once the code of the outage page should load. It loads before it is needed, because it can't be fetched once
   * the connection is lost.
   */
  private readonly isOutageNear = signal(false);
  protected readonly isOutageMissing = signal(false);
  protected readonly outage = lateComponent(
    () => import('./outage.component').then((m) => m.OutageComponent),
    () => this.isOutageNear() || this.check.outage() !== undefined,
    () => this.isOutageMissing.set(true),
  );

  constructor() {
    inject(StartUp).begin();
    setTimeout(() => this.isOutageNear.set(true), OUTAGE_LOAD_DELAY);
  }
}
