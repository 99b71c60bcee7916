import { Component, effect, inject, input, signal, untracked } from '@angular/core';
import { DomSanitizer, type SafeResourceUrl } from '@angular/platform-browser';
import { DynamicScriptLoaderService } from '@core/browser/dynamic-script-loader.service';
import { parsedAddress } from '@core/browser/parsed-address';
import { SETTINGS } from '@core/settings';

/**
 * Loads the invisible elements with which the payment gateway recognises the device. The payment doesn't wait for them.
 */
@Component({
  selector: 'kelda-device-fingerprint',
  template: `
    @if (image(); as source) {
      <img [src]="source" alt="" />
    }
    @if (frame(); as source) {
      <iframe [src]="source" title="Payment Gateway Script" tabindex="-1"></iframe>
    }
  `,
  styles: `
    :host {
      position: fixed;
      top: -5000px;
    }

    iframe {
      width: 100px;
      height: 100px;
      border: 0;
    }
  `,
  host: { 'aria-hidden': 'true' },
})
export class DeviceFingerprintComponent {
  private readonly allowedOrigins = inject(SETTINGS).allowedScriptOrigins;
  private readonly sanitizer = inject(DomSanitizer);
  private readonly scripts = inject(DynamicScriptLoaderService);

  /**
   * URL of the script or image with which the payment gateway recognises the customer's device. The back end sends it
   * with the order.
   */
  readonly link = input<string | null>();

  protected readonly image = signal<string | undefined>(undefined);
  protected readonly frame = signal<SafeResourceUrl | undefined>(undefined);

  constructor() {
    effect(() => {
      const link = this.link();
      untracked(() => void this.load(link));
    });
  }

  private async load(link: string | null | undefined): Promise<void> {
    this.image.set(undefined);
    this.frame.set(undefined);
    const address = parsedAddress(link ?? '');
    if (!link || !address || !this.allowedOrigins.includes(address.origin)) return;
    if (address.pathname.endsWith('gif')) return this.image.set(link);
    await this.scripts.load(link);
    if (this.link() === link) this.frame.set(this.sanitizer.bypassSecurityTrustResourceUrl(link));
  }
}
