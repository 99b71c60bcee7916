/*
 * Frames the favourites widget as a page, with an alert area above it and, on wide screens, a link
 * back. The widget loads its own data, so the page only sets the header title and connects its
 * alert component to `pageAlerts`.
 */
import { Component, inject, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { HeaderService } from '@core/events/header.service';
import { LayoutService } from '@core/ui/layout.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { FavoriteNumberComponent } from './favorite-number.component';

/** Page with the widget for favourite numbers. */
@Component({
  selector: 'kelda-favorite-number-page',
  imports: [AlertComponent, FavoriteNumberComponent, IonContent, NavigateWebBackComponent],
  template: `
    <ion-content>
      <kelda-alert />
      <div class="page narrow">
        @if (isDesktop()) {
          <kelda-navigate-web-back />
        }
        <kelda-favorite-number />
      </div>
    </ion-content>
  `,
})
export class FavoriteNumberPageComponent implements ViewWillEnter {
  private readonly alert = viewChild.required(AlertComponent);
  private readonly header = inject(HeaderService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  constructor() {
    // Passes the signal itself and not its value, because a required view child can't be read
    // before the view exists.
    pageAlerts(this.alert);
  }

  /**
   * Ionic calls this on every entry, also when the customer comes back to a page it kept, so the
   * title is set again.
   */
  ionViewWillEnter(): void {
    this.header.showPageTitle('Verifica tu información');
  }
}
