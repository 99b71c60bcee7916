import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { DeviceShell } from '@platform/device-shell';
import type { Subscription } from 'rxjs';
import { ZendeskService } from '@core/help/zendesk.service';
import { LayoutService } from '@core/ui/layout.service';

/** Leaves the app from a page that has no previous page. */
@Injectable({ providedIn: 'root' })
export class AppExitService {
  private readonly layout = inject(LayoutService);
  private readonly platform = inject(Platform);
  private readonly shell = inject(DeviceShell);
  private readonly zendesk = inject(ZendeskService);

  /** Lets the back button of Android devices close the chat, if that is open, or else the app. */
  followBackButton(): Subscription | undefined {
    if (this.layout.getPlatform() !== 'android') return undefined;
    return this.platform.backButton.subscribeWithPriority(0, () => {
      if (this.zendesk.isZendeskOpen()) void this.zendesk.toggleZendesk();
      else this.shell.exitApp();
    });
  }
}
