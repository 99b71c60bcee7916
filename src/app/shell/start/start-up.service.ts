import { Injectable, computed, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { debounceTime, fromEvent, merge } from 'rxjs';
import { CampaignService } from '@core/analytics/campaign.service';
import { EngagementService } from '@core/analytics/engagement.service';
import { SegmentService } from '@core/analytics/segment.service';
import { SurveyService } from '@core/analytics/survey.service';
import { injectLater } from '@core/inject-later';
import { DeepLinkService } from '@core/links/deep-link.service';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { SETTINGS } from '@core/settings';
import { idToken, pendingPayments } from '@core/storage/stored-keys';
import { injectWithConnection, loadCodeOnceConnected } from '@core/ui/lazy-code';
import { OverlaysService } from '@core/ui/overlays.service';
import { pageReturns } from '@core/ui/when-page-visible';
import { NetworkInfo } from '@platform/device-info';
import { DeviceShell } from '@platform/device-shell';
import { BrowserHistoryService } from '../history/browser-history.service';
import { SessionWatch } from '../session/session-watch.service';
import { AppCheckService } from './app-check.service';
import { EARLY_ANSWERS } from './early-answers';
import { FirstNavigation } from './first-navigation.service';
import { FirstScreen } from './first-screen.service';
import { PageScripts } from './page-scripts.service';

/** Milliseconds after the last tap at which the app records that the user was active. */
const ACTIVITY_PAUSE = 3000;

/** Milliseconds in which several events about the user's return to the app count as one. */
const RETURN_PAUSE = 300;

/** Runs the start of the app: first what the first page needs, then everything that can wait. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly appCheck = inject(AppCheckService);
  private readonly campaign = inject(CampaignService);
  private readonly earlyAnswers = inject(EARLY_ANSWERS);
  private readonly engagement = inject(EngagementService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly deviceLinks = injectLater(() => import('./device-links.service').then((m) => m.DeviceLinks));
  private readonly firstNavigation = inject(FirstNavigation);
  private readonly firstScreen = inject(FirstScreen);
  private readonly help = injectWithConnection(() =>
    import('@core/help/zendesk.service').then((m) => m.ZendeskService),
  );
  private readonly history = inject(BrowserHistoryService);
  private readonly missingPictures = injectWithConnection(() =>
    import('./missing-pictures.service').then((m) => m.MissingPictures),
  );
  private readonly movedSession = injectWithConnection(() =>
    import('../session/moved-session.service').then((m) => m.MovedSession),
  );
  private readonly network = inject(NetworkInfo);
  private readonly overlays = inject(OverlaysService);
  private readonly pageFocus = injectWithConnection(() => import('./page-focus.service').then((m) => m.PageFocus));
  private readonly pageScripts = inject(PageScripts);
  private readonly pendingOrders = injectWithConnection(() =>
    import('../../payments/order/pending-orders.service').then((m) => m.PendingOrdersService),
  );
  private readonly platform = inject(Platform);
  private readonly segment = inject(SegmentService);
  private readonly sessionWatch = inject(SessionWatch);
  private readonly settings = inject(SETTINGS);
  private readonly shell = inject(DeviceShell);
  private readonly survey = inject(SurveyService);
  private readonly liveTokens = inject(LiveTokensService);
  /** Emits true if a user is signed in, and false if not: at start and whenever that changes. */
  private readonly signedIn = toObservable(computed(() => this.liveTokens.idToken() !== ''));
  private readonly platformStart =
    this.settings.isBrowserBuild === 'true'
      ? injectWithConnection(() => import('./web-start.service').then((m) => m.WebStart))
      : injectWithConnection(() => import('./device-start.service').then((m) => m.DeviceStart));

  begin(): void {
    // Read the query of the address now, because the first navigation removes it.
    const query = new URLSearchParams(location.search);
    this.campaign.clearUTMParams(location.search);
    void this.segment.configureAnonymousid();
    this.history.start();
    this.sessionWatch.begin();
    void this.firstNavigation.begin();
    if (this.settings.isBrowserBuild !== 'true') void this.deviceLinks().then((links) => links.begin());
    const configuration = this.appCheck.check();
    void this.firstScreen.open.then(() => {
      this.shell.useLightStatusBar();
      this.shell.hideSplash();
    });
    void this.firstScreen.usable.then(async () => {
      // Discard the answers that start-page.js fetched while the scripts loaded. From now on, requests need current
      // answers.
      this.earlyAnswers.clear();
      this.pageScripts.begin();
      // Don't wait for analytics, surveys and the help centre, because their servers may be slow.
      void this.startServices();
      void this.pageFocus().then((focus) => focus.begin(), console.warn);
      void this.missingPictures().then((pictures) => pictures.begin(), console.warn);
      const start = await this.platformStart();
      await start.begin({ query, configuration });
    });
    this.platform.resume.subscribe(() => this.resume());
  }

  private async startServices(): Promise<void> {
    await loadCodeOnceConnected(() => this.overlays.preload(), this.network).catch(console.warn);
    // Check the pending payments again whenever the user returns to the app: phones keep an app open for days, and the
    // customer may have paid in another browser tab or at their bank meanwhile.
    const returns = merge(this.platform.resume, pageReturns).pipe(debounceTime(RETURN_PAUSE));
    merge(this.signedIn, returns).subscribe(() => void this.showPendingPayments());
    if (this.settings.newRelicAccountId) void this.startMonitoring();
    this.segment.setPage({ name: 'Splash Page', version: this.settings.appVersion });
    // If analytics or surveys can't start, the services below must start nevertheless.
    await Promise.allSettled([this.segment.start(), this.survey.start()]);
    if (idToken.get()) {
      this.engagement.initializeAppboy();
      this.engagement.getUnviewedCardCount();
      (await this.help()).callZendeskScript();
      if (this.settings.auth0Enabled === 'true') void (await this.movedSession()).endIfMoved();
    }
    fromEvent(document, 'click')
      .pipe(debounceTime(ACTIVITY_PAUSE))
      .subscribe(() => this.campaign.checkUTMParamsSession());
  }

  /** Starts New Relic, which monitors errors and load times. Some browsers block it, and the app works without it. */
  private async startMonitoring(): Promise<void> {
    try {
      const { startMonitoring } = await import('@core/analytics/monitoring');
      startMonitoring(this.settings);
    } catch (failure) {
      console.warn('The monitoring service is missing', failure);
    }
  }

  private async showPendingPayments(): Promise<void> {
    if (pendingPayments.get())
      await (await this.pendingOrders()).showOutcomes((id) => this.deepLinks.hasLinkToOrder(id));
  }

  private resume(): void {
    this.campaign.checkUTMParamsSession();
    if (idToken.get()) this.engagement.getUnviewedCardCount();
    void this.appCheck.check();
  }
}
