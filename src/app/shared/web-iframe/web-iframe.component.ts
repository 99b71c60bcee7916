import { Component, DestroyRef, computed, effect, inject, input, untracked } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { EventsService } from '@core/events/events.service';
import { IFRAME_HEIGHT_OFFSET } from '@core/names/limits';
import { ReadingService } from '@core/ui/reading.service';
import { NavigateWebBackComponent } from '../navigate-web-back/navigate-web-back.component';

export interface WebViewData {
  url: string;
  title: string;
}

/**
 * Shows an outside web page in a frame, with a back button above it. The page that contains this component hides its
 * other content meanwhile.
 */
@Component({
  selector: 'kelda-web-iframe',
  imports: [NavigateWebBackComponent],
  template: `
    <kelda-navigate-web-back
      class="always-usable"
      [canDisableBackRedirection]="true"
      (actionOnBackClick)="onBackButtonClick()"
    />
    @if (trustedAddress(); as source) {
      <iframe
        #frame
        [src]="source"
        [title]="webViewData()?.title ?? ''"
        [style.height]="height"
        (load)="onLoad(frame)"
        (error)="hideLoading()"
      ></iframe>
    }
  `,
  styles: `
    iframe {
      display: block;
      width: 100%;
      border: 0;
      background: var(--color-surface);
    }
  `,
})
export class WebIframeComponent {
  private readonly events = inject(EventsService);
  private readonly reading = inject(ReadingService);
  private readonly sanitizer = inject(DomSanitizer);

  readonly webViewData = input<WebViewData>();

  protected readonly height = `calc(100vh - ${IFRAME_HEIGHT_OFFSET}px)`;
  /** Address of the web page. The page reloads only if this changes, not whenever `webViewData` is set. */
  private readonly address = computed(() => webAddress(this.webViewData()?.url));
  protected readonly trustedAddress = computed(() => {
    const address = this.address();
    return address && this.sanitizer.bypassSecurityTrustResourceUrl(address);
  });
  private endLoad?: () => void;

  constructor() {
    effect(() => {
      if (this.address()) untracked(() => this.open());
    });
    inject(DestroyRef).onDestroy(() => this.hideLoading());
  }

  /**
   * Hides the loading state once the web page has loaded. Each frame first loads a blank page, whose event is ignored.
   */
  protected onLoad(frame: HTMLIFrameElement): void {
    if (frame.getAttribute('src')) this.hideLoading();
  }

  protected hideLoading(): void {
    this.endLoad?.();
    this.endLoad = undefined;
  }

  protected onBackButtonClick(): void {
    this.hideLoading();
    this.events.publish('iframe_back_button_click');
  }

  private open(): void {
    if (!this.endLoad) void this.reading.during(() => new Promise<void>((end) => (this.endLoad = end)));
  }
}

/** Returns the address if it belongs to a web page. Other addresses could run a script. */
function webAddress(address: string | undefined): string | undefined {
  return address && /^https?:\/\//i.test(address) ? address : undefined;
}
