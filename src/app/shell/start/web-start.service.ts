/*
 * Starts the parts of the app that only the browser build uses. begin() first sets up the digit
 * conversion and the listeners for window width and new versions, and shows the greeting last, so
 * the listeners already work while it waits for that alert. Width changes go out as a data event,
 * and the user's answers to an update offer go to tracking.
 */
import { Injectable, inject } from '@angular/core';
import { SwUpdate } from '@angular/service-worker';
import { TranslateService } from '@ngx-translate/core';
import { debounceTime, filter, fromEvent, map, pairwise, startWith } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { DESKTOP_WIDTH } from '@core/names/limits';
import { AlertsService } from '@core/ui/alerts.service';
import { RELOAD_PAGE } from './chunk-load-error-handler';
import { convertTypedDigits } from './plain-digits';
import type { PlatformStart, StartFacts } from './platform-start';

const UPDATE_JOURNEY = { journey: 'Update' };

@Injectable({ providedIn: 'root' })
export class WebStart implements PlatformStart {
  private readonly alerts = inject(AlertsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly reload = inject(RELOAD_PAGE);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly updates = inject(SwUpdate);

  async begin({ query }: StartFacts): Promise<void> {
    convertTypedDigits();
    this.followWindow();
    // The service worker also reports earlier stages, such as a version that is detected but not
    // yet downloaded. The offer waits for VERSION_READY, because only then can a reload bring the
    // new version.
    this.updates.versionUpdates
      .pipe(filter(({ type }) => type === 'VERSION_READY'))
      .subscribe(() => void this.offerUpdate());
    // The comparison is with the exact text "false". If the parameter is missing, get() returns
    // null and no message appears.
    if (query.get('androidSupport') === 'false') await this.welcomeFromDevice();
  }

  /**
   * Tells the user that a new version of the app is available, and offers to reload the page. The user decides when,
   * because a payment may be in progress.
   */
  private async offerUpdate(): Promise<void> {
    this.tracking.segmentTrack('Window Update Available Loaded', UPDATE_JOURNEY);
    const option = (key: string, handler?: () => void) => {
      const text: string = this.translate.instant(`SW_UPDATE_POPUP.${key}`);
      const choose = () => {
        const fields = { ...UPDATE_JOURNEY, option_selected: text };
        // Track the choice before running the handler, because a reload ends the page. Cancel has
        // no handler, so it is only tracked.
        this.tracking.segmentTrack('Window Update Available Option Clicked', fields);
        handler?.();
      };
      return { text, handler: choose };
    };
    await this.alerts.presentCustomAlert('', this.translate.instant('SW_UPDATE_POPUP.TITLE'), [
      option('POPUP_BTN_CANCEL'),
      option('POPUP_BTN_CONTINUE', this.reload),
    ]);
  }

  /**
   * Shows a message to users who come from the device build, which has sent them to the web build because it doesn't
   * run on their device.
   */
  private async welcomeFromDevice(): Promise<void> {
    const text = (key: string): string => this.translate.instant(`ANDROID_SUPPORT.${key}`);
    await this.alerts.presentCustomAlert(text('TITLE'), text('MESSAGE'), [{ text: text('BUTTON') }]);
  }

  private followWindow(): void {
    // startWith() comes after the debounce, so the width at the start is measured at once and
    // pairwise() can compare the first resize with it. Widening a narrow window past the limit
    // gives [false, true] and publishes the event. A resize that stays wide gives [true, true] and
    // is dropped.
    fromEvent(window, 'resize')
      .pipe(
        debounceTime(500),
        startWith(undefined),
        map(() => window.innerWidth >= DESKTOP_WIDTH),
        pairwise(),
        filter(([before, now]) => before !== now),
      )
      .subscribe(() => this.dataEvents.setDataEvent('browser_resized', true));
  }
}
