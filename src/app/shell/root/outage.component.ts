/*
 * Chooses what to show from the outage that AppCheckService reports: the offline page, or for
 * every other value the maintenance page, which also covers an unsupported browser through a flag.
 * The header is added only on the web, and only above the maintenance page.
 */
import { Component, inject } from '@angular/core';
import { LayoutService } from '@core/ui/layout.service';
import { HeaderComponent } from '@shared/header/header.component';
import { AppUnderMaintenanceComponent } from '@shared/maintenance/app-under-maintenance.component';
import { AppOfflineComponent } from '@shared/offline/app-offline.component';
import { AppCheckService } from '../start/app-check.service';

/** Page that replaces the app while it can't be used: offline, under maintenance, or in an unsupported browser. */
@Component({
  selector: 'kelda-outage',
  imports: [AppOfflineComponent, AppUnderMaintenanceComponent, HeaderComponent],
  template: `
    @if (check.outage() === 'offline') {
      <kelda-app-offline [onTryAgain]="tryAgain" />
    } @else {
      @if (isWeb) {
        <kelda-header />
      }
      <kelda-app-under-maintenance
        [text]="check.maintenance() ?? ''"
        [isInValidBrowser]="check.outage() === 'browser'"
      />
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    :host > * {
      width: 100%;
    }
  `,
})
export class OutageComponent {
  protected readonly check = inject(AppCheckService);
  protected readonly isWeb = inject(LayoutService).isPlatformBrowser();
  /**
   * An arrow function keeps `this` bound to the component when the offline page receives it as an
   * input value.
   */
  protected readonly tryAgain = () => this.check.check();
}
