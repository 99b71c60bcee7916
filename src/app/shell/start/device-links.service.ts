import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { CampaignService } from '@core/analytics/campaign.service';
import { EventsService } from '@core/events/events.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { addressOf } from '@core/links/link-address';
import { LinkSignInService } from '@core/links/link-sign-in.service';
import { pageNameOf } from '@core/names/page-name';
import { RouteNames, SignInPages } from '@core/names/routes';
import { DataService } from '@core/state/data.service';
import { DeviceLock } from '@core/session/device-lock.service';
import { idToken } from '@core/storage/stored-keys';
import { NavigatorService } from '@core/ui/navigator.service';
import { IncomingLinks } from '@platform/incoming-links';

/** Opens links that the device passes to the running app, whichever page is open and whichever account is selected. */
@Injectable({ providedIn: 'root' })
export class DeviceLinks {
  private readonly campaign = inject(CampaignService);
  private readonly data = inject(DataService);
  private readonly events = inject(EventsService);
  private readonly incoming = inject(IncomingLinks);
  private readonly links = inject(DeepLinkService);
  private readonly lock = inject(DeviceLock);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly signIns = inject(LinkSignInService);

  begin(): void {
    this.incoming.opened.subscribe((url) => void this.follow(url));
  }

  private async follow(url: string): Promise<void> {
    const address = addressOf(url);
    if (!address) return;
    await this.signIns.untilFirstPage();
    // Wait until the user has unlocked the app. If they don't, they are signed out, and the link opens after the next
    // sign-in.
    await this.lock.untilUnlocked();
    this.campaign.clearUTMParams(address.split('?')[1] ?? '');
    const isSignedIn = Boolean(idToken.get());
    const page = this.links.receive(address, isSignedIn);
    // A user who is signing in or registering stays on that page. The link opens afterwards.
    if (!page || page === SignInPages.methods || (await this.isOpenedHere())) return;
    // If the list of accounts is already open, it loads the accounts again, and then opens the link.
    if (page === this.router.url) this.events.publish('link_received');
    // Pages of the user's profile open above the current page, so that the user can go back.
    else if (isSignedIn && pageNameOf(page) !== RouteNames.dashboard) await this.navigator.forward(page);
    else await this.navigator.root(page);
  }

  /** Opens the link directly, without the list of accounts, if the accounts are already loaded. */
  private async isOpenedHere(): Promise<boolean> {
    const accounts = this.data.accountList();
    if (!accounts || pageNameOf(this.router.url) === RouteNames.dashboard) return false;
    try {
      return await this.links.openKeptLink(accounts);
    } catch {
      // Let the list of accounts open if the link can't be opened here. The list tries again, and shows an error if
      // that fails, too.
      return false;
    }
  }
}
