import { Component, inject, signal, viewChild } from '@angular/core';
import type { ViewDidLeave, ViewWillEnter } from '@ionic/angular/common';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { SETTINGS } from '@core/settings';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { RemoteLoaderComponent } from '@shared/remote-component/remote-loader.component';
import type { RemoteComponent } from '@shared/remote-component/remote-component';

/** Page with the operator's messages to the user. A remote component shows them. */
@Component({
  selector: 'kelda-notifications',
  imports: [IonRefresher, IonRefresherContent, RemoteLoaderComponent, PageFrameComponent],
  template: `
    <kelda-page-frame title="Notificaciones">
      @if (isOpen()) {
        <kelda-remote-loader family="notifications" [component]="component" />
      }
      <ion-refresher #refresher below slot="fixed" (ionRefresh)="refreshPage(refresher)">
        <ion-refresher-content />
      </ion-refresher>
    </kelda-page-frame>
  `,
})
export class NotificationsComponent implements ViewWillEnter, ViewDidLeave {
  private readonly remote = viewChild(RemoteLoaderComponent);

  protected readonly component: RemoteComponent = {
    tagHtml: 'wc-kelda-notifications',
    slug: 'notifications',
    scriptUrl: inject(SETTINGS).notificationsWebComponentScriptUrl,
  };
  /**
   * True while the page is open. The remote component is created again on each visit, so that no user sees the messages
   * of another.
   */
  protected readonly isOpen = signal(false);

  ionViewWillEnter(): void {
    this.isOpen.set(true);
  }

  ionViewDidLeave(): void {
    this.isOpen.set(false);
  }

  protected refreshPage(refresher: IonRefresher): void {
    this.remote()?.refresh();
    void refresher.complete();
  }
}
