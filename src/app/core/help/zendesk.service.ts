import { Injectable, computed, inject, signal } from '@angular/core';
import { TrackingService } from '../analytics/tracking.service';
import { address, withQuery } from '../api/address';
import { KeldaApiService } from '../api/kelda-api.service';
import { BrowserService } from '../browser/browser.service';
import type { HelpSettings } from '../records/app-configuration';
import { decodeIdToken } from '../state/id-token';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { userUUID, zendeskHelp, zendeskToken } from '../storage/stored-keys';
import { AppConfigurationService } from '../tabs/app-configuration.service';
import { LayoutService } from '../ui/layout.service';
import { ReadingService } from '../ui/reading.service';
import { type ChatWidget, loadChatWidget } from './chat-widget';

/** Opens the chat with the operator's agents, or the help-centre page if no chat is available. */
@Injectable({ providedIn: 'root' })
export class ZendeskService {
  private readonly settings = inject(SETTINGS);
  private readonly api = inject(KeldaApiService);
  private readonly browser = inject(BrowserService);
  private readonly configuration = inject(AppConfigurationService);
  private readonly layout = inject(LayoutService);
  private readonly reading = inject(ReadingService);
  private readonly tracking = inject(TrackingService);
  private readonly session = inject(SessionState);

  /** Chat widget, once it has been loaded for the signed-in user. */
  private readonly widget = this.session.value<ChatWidget>();
  private script?: Promise<ChatWidget | undefined>;

  readonly isZenDeskScriptLoaded = computed(() => this.widget() !== undefined);
  readonly isZendeskOpen = signal(false);
  readonly unreadMessagesCount = this.session.value(0);

  constructor() {
    this.session.onEnd(() => {
      window.zE?.('messenger', 'logoutUser');
      window.zE?.('messenger', 'close');
      window.zE?.('messenger', 'hide');
    });
  }

  /** Help settings from the back end's configuration or, until that is loaded, from the user's last visit. */
  get help(): HelpSettings {
    return this.configuration.configApiData()?.help ?? zendeskHelp.get() ?? {};
  }

  /** Prepares the chat for the signed-in user, if chat is available. */
  callZendeskScript(): void {
    if (!this.isZenDeskScriptLoaded() && this.hasChat()) void this.loadZendeskScript();
  }

  async loadZendeskScript(): Promise<void> {
    const user = userUUID.get();
    const widget = await (this.script ??= this.addWidget());
    // Stop if the user has signed out, or somebody else has signed in, while the script was loading.
    if (!widget || this.widget() || userUUID.get() !== user) return;
    this.widget.set(widget);
    await this.openZendeskORHelp(true);
  }

  /**
   * Handles a press of the help button in a header or in the menu. With `silent`, only signs the user in to the chat.
   */
  async openZendeskORHelp(silent = false): Promise<void> {
    this.track('Help Center Clicked');
    if (this.isZenDeskScriptLoaded() && this.hasChat()) return this.toggleZendesk(silent);
    if (this.help.help_url && !silent) await this.browser.openBrowser(this.help.help_url, '', '_system');
  }

  async toggleZendesk(silent = false): Promise<void> {
    const widget = this.widget();
    if (!widget) return;
    if (this.isZendeskOpen()) return widget('messenger', 'close');
    if (!this.isTokenUpdateRequired()) {
      if (silent) signIn(widget, zendeskToken.get() ?? '');
      return this.handleZendeskTokenSuccess(silent);
    }
    const renew = () => this.getZendeskDrupalToken().catch(() => undefined);
    // Show no loading overlay if the user is signed in to the chat in the background, because a slow chat must not
    // block the page.
    const token = await (silent ? renew() : this.reading.during(renew));
    if (this.widget() !== widget) return;
    zendeskToken.set(token);
    if (token) signIn(widget, token);
    this.handleZendeskTokenSuccess(silent);
  }

  handleZendeskTokenSuccess(silent = false): void {
    const quiet = this.keepsLauncher() ? (['show', 'close'] as const) : (['close', 'hide'] as const);
    for (const command of silent ? quiet : (['show', 'open'] as const)) this.widget()?.('messenger', command);
  }

  isTokenUpdateRequired(): boolean {
    const claims = decodeIdToken(zendeskToken.get());
    return !claims || Date.now() > claims.exp * 1000;
  }

  async getZendeskDrupalToken(): Promise<string | undefined> {
    const path = address`/api/zd/web/widget/chat/uuid/${userUUID.get() ?? ''}/token?_format=json&type=smooch`;
    const options = { withToken: true };
    const answer = await this.api.getData<{ token?: string | null }>(this.api.appServer + path, options);
    return answer?.token ?? undefined;
  }

  async showFAQLogin(inSystemBrowser = false): Promise<void> {
    const { login_link, login_title } = this.help;
    if (!login_link) return;
    this.browser.isWebviewOpen = false;
    if (inSystemBrowser) await this.browser.openBrowser(login_link, '', '_system');
    else await this.browser.openBrowser(login_link, login_title ?? '');
  }

  /** Tells whether neither chat nor help page is available, so that the help icon is hidden. */
  isZendeskHelpUrlNull(): boolean {
    return this.help.enable_zendesk === false && this.help.help_url === '';
  }

  private hasChat(): boolean {
    return this.help.enable_zendesk === true && !this.layout.isIOS();
  }

  /** Tells whether the chat's own button stays on the page. Phones have no room for it. */
  private keepsLauncher(): boolean {
    return this.layout.isPlatformBrowser() && this.layout.isDesktop();
  }

  private async addWidget(): Promise<ChatWidget | undefined> {
    const { zendeskScriptUrl, zendeskKey } = this.settings;
    if (!zendeskScriptUrl || !zendeskKey) return undefined;
    const widget = await loadChatWidget(withQuery(zendeskScriptUrl, { key: zendeskKey }));
    // If the chat's script could not be loaded, let the next sign-in load it again.
    if (!widget) this.script = undefined;
    widget?.('messenger:on', 'open', () => {
      this.track('Help Center Displayed');
      this.isZendeskOpen.set(true);
    });
    widget?.('messenger:on', 'close', () => {
      if (!this.keepsLauncher()) widget('messenger', 'hide');
      this.closeZendesk();
    });
    widget?.('messenger:on', 'unreadMessages', (count) => this.unreadMessagesCount.set(count));
    return widget;
  }

  private closeZendesk(): void {
    this.track('Help Center Minimized');
    this.isZendeskOpen.set(false);
  }

  private track(event: string): void {
    this.tracking.segmentTrack(event, { journey: 'help center', channel: 'zendesk' });
  }
}

function signIn(widget: ChatWidget, token: string): void {
  widget('messenger', 'loginUser', (take) => take(token));
}
