import { Component, computed, effect, inject, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { HeaderService } from '@core/events/header.service';
import { RouteNames } from '@core/names/routes';
import { TabsService } from '@core/tabs/tabs.service';
import { tabsOf } from '@core/tabs/template-tabs';
import { componentHandOver } from '@core/tabs/web-component-details.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { OutlineComponent } from '@shared/outline/outline.component';
import { TabheaderComponent } from '../account-header/tabheader.component';
import { AlertComponent } from '../alert/alert.component';
import { pageAlerts } from '../alert/page-alerts';
import { NavigateWebBackComponent } from '../navigate-web-back/navigate-web-back.component';
import { TitleBarComponent } from '../page-frame/title-bar.component';
import { CODE_COMPONENT, type RemoteComponent, type ComponentEvent, remoteComponentOf } from './remote-component';
import { RemoteComponentComponent } from './remote-component.component';

/**
 * Query parameters that the remote component doesn't receive. They are meant for this page, except `refreshToken`: no
 * link may replace the token that the app passes to a trusted component.
 */
const ownWords = ['slug', 'scriptUrl', 'title', 'msisdn', 'isFromBtn', 'refreshToken'];
const booleans = ['showContactList', 'showScreenConfirm'];

/**
 * Page that shows one remote component. The page's address names the component, but not the address of its script,
 * which comes from the account's template or from the button that opened the page.
 */
@Component({
  selector: 'kelda-master-detail',
  imports: [
    AlertComponent,
    IonContent,
    NavigateWebBackComponent,
    OutlineComponent,
    RemoteComponentComponent,
    TabheaderComponent,
    TitleBarComponent,
    TranslatePipe,
  ],
  templateUrl: './master-detail.component.html',
  styleUrl: './master-detail.component.scss',
})
export class MasterDetailComponent implements ViewWillEnter, ViewWillLeave {
  private readonly header = inject(HeaderService);
  private readonly navigator = inject(NavigatorService);
  private readonly tabs = inject(TabsService);
  private readonly translate = inject(TranslateService);
  protected readonly page = inject(PageService);
  private readonly alert = viewChild.required(AlertComponent);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly parent = inject(Router)
    .url.split('?')[0]
    .replace(/\/[^/]*$/, '');

  /**
   * True if the page is part of the user's profile. It then shows a header of its own, because only the tabs have a
   * common header.
   */
  protected readonly isProfilePage = this.parent === `/${RouteNames.profile}`;

  private readonly route = inject(ActivatedRoute);
  private readonly query = toSignal(this.route.queryParams, { initialValue: this.route.snapshot.queryParams });
  /**
   * Address of the remote component's script, if the page that opened this one has passed it. It is lost after a
   * reload.
   */
  private readonly givenScript = linkedSignal<Params, string | undefined>({
    source: this.query,
    computation: (query, former) => {
      const receivedData = this.navigator.received(componentHandOver);
      if (receivedData) return receivedData.scriptUrl ?? undefined;
      // When the user comes back to this page, the script's address isn't passed again. Keep the previous address if
      // the page still shows the same component.
      return former && query['slug'] === former.source['slug'] ? former.value : undefined;
    },
  });

  private readonly listed = computed(() => {
    const { slug } = this.query();
    const items = tabsOf(this.tabs.templateApiData()).flatMap((tab) => tab.items);
    return remoteComponentOf(items.find(({ data }) => slug && data?.slug === slug)?.data);
  });
  protected readonly component = computed<RemoteComponent | undefined>(
    () => {
      const { tagHtml, slug, title } = this.query();
      const scriptUrl = this.givenScript() || this.listed()?.scriptUrl;
      return remoteComponentOf({ ...this.listed(), tagHtml, slug, scriptUrl, title });
    },
    // Compare components by their contents: a reloaded template has new objects for the same components, and each would
    // be created again.
    { equal: (one, other) => JSON.stringify(one) === JSON.stringify(other) },
  );
  protected readonly isTrusted = computed(() => {
    const [shown, listed] = [this.component(), this.listed()];
    return shown?.tagHtml === listed?.tagHtml && shown?.scriptUrl === listed?.scriptUrl;
  });
  protected readonly parameters = computed(
    () => {
      const words = Object.entries(this.query()).filter(([word]) => !ownWords.includes(word));
      return Object.fromEntries(words.map(([word, text]) => [word, booleans.includes(word) ? text === 'true' : text]));
    },
    { equal: (one, other) => JSON.stringify(one) === JSON.stringify(other) },
  );
  protected readonly title = computed(() => {
    const listed = this.givenScript() ? undefined : this.listed()?.title;
    return listed || this.query()['title'] || '';
  });

  protected readonly isLoading = signal(true);
  protected readonly hasFailed = signal(false);
  /** Whether a one-time code was accepted. This page then shows that it is loading until the next page opens. */
  private isCodeChecked = false;

  private readonly isInFront = signal(false);

  constructor() {
    pageAlerts(this.alert);
    effect(() => {
      // Leave the page if nothing says which remote component to show, because the user typed the address or reloaded
      // the page.
      const isUnknown = !this.component() && (this.isProfilePage || this.tabs.templateApiData());
      if (isUnknown && this.isInFront()) untracked(() => void this.leave());
    });
  }

  ionViewWillEnter(): void {
    this.isInFront.set(true);
    this.header.showPageTitle(this.title());
  }

  ionViewWillLeave(): void {
    this.isInFront.set(false);
  }

  protected leave(): Promise<boolean> {
    return this.navigator.backTo(this.parent, undefined, { replaceUrl: true });
  }

  protected onShown(): void {
    this.hasFailed.set(false);
    // The remote component for one-time codes reports by itself when it is ready. Until then, show that it is loading.
    if (this.component()?.tagHtml !== CODE_COMPONENT) this.isLoading.set(false);
  }

  protected onFailed(): void {
    this.isLoading.set(false);
    this.hasFailed.set(true);
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    if (event.kind === 'message') this.alert().show(event.type, this.translate.instant(event.text || ' '));
    if (event.kind === 'codeChecked') this.isCodeChecked = true;
    const isCode = this.component()?.tagHtml === CODE_COMPONENT;
    if (isCode && event.kind === 'loading') this.isLoading.set(event.isLoading || this.isCodeChecked);
    if (isCode && event.kind === 'codeChecked') this.isLoading.set(true);
  }
}
