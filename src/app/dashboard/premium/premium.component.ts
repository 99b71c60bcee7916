import { Component, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import type { ViewDidLeave, ViewWillEnter } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { SETTINGS } from '@core/settings';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { PageTitles } from '@core/ui/page-titles';
import { AlertComponent } from '@shared/alert/alert.component';
import { pageAlerts } from '@shared/alert/page-alerts';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { RemoteLoaderComponent } from '@shared/remote-component/remote-loader.component';
import type { RemoteComponent, ComponentEvent } from '@shared/remote-component/remote-component';
import { detailPage } from '../detail-page';

/**
 * Page with the premium services of the account, or with one of them. The content is a web component of the operator.
 */
@Component({
  selector: 'kelda-premium',
  imports: [
    AlertComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    RemoteLoaderComponent,
    NavigateWebBackComponent,
  ],
  template: `
    <ion-content>
      <ion-refresher #refresher slot="fixed" (ionRefresh)="refreshPage(refresher)">
        <ion-refresher-content />
      </ion-refresher>
      <kelda-alert />
      <div class="page narrow">
        @if (isDesktop()) {
          <kelda-navigate-web-back [previousRoute]="previousRoute()" />
          <h1>{{ titlePage() }}</h1>
        }
        <section class="card">
          @if (isOpen()) {
            <kelda-remote-loader
              family="premium"
              [component]="component"
              [parameters]="parameters"
              (componentEvent)="handleComponentEvent($event)"
            />
          }
        </section>
      </div>
    </ion-content>
  `,
})
export class PremiumComponent implements ViewWillEnter, ViewDidLeave {
  private readonly alert = viewChild.required(AlertComponent);
  private readonly remote = viewChild(RemoteLoaderComponent);
  private readonly tabs = inject(TabsService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly offerId: string | undefined = inject(ActivatedRoute).snapshot.params['id'];
  protected readonly titlePage = signal(this.offerId ? 'Detalles del servicio' : 'Servicios Premium');
  protected readonly component: RemoteComponent = {
    tagHtml: this.offerId ? 'wc-premium-detail' : 'wc-premium-list',
    slug: 'premium',
    scriptUrl: inject(SETTINGS).premiumWebComponentScriptUrl,
  };
  protected readonly parameters = this.offerId ? { offerId: this.offerId } : {};
  /**
   * True while this page is the open one. The web component is created again on each visit, so that it shows the
   * current services.
   */
  protected readonly isOpen = signal(false);

  constructor() {
    pageAlerts(this.alert);
    detailPage(PageTitles.homeTab2, this.titlePage, () => this.previousRoute());
  }

  ionViewWillEnter(): void {
    this.isOpen.set(true);
  }

  ionViewDidLeave(): void {
    this.isOpen.set(false);
  }

  /**
   * Returns the route that the back button opens. From the list of premium services, it opens their tab. From a single
   * service, it opens the previous page, which is the list or a tab with a widget.
   */
  protected previousRoute(): string | undefined {
    return this.offerId ? undefined : this.tabs.pathUnderTab();
  }

  protected refreshPage(refresher: IonRefresher): void {
    this.alert().hideAlert();
    this.remote()?.refresh();
    void refresher.complete();
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    if (event.kind === 'message') this.alert().show(event.type, event.text);
    if (event.kind === 'title') this.titlePage.set(event.title);
  }
}
