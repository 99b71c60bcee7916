import { Injectable, Injector, inject } from '@angular/core';
import type { AlertOptions, LoadingOptions, ToastOptions } from '@ionic/angular';

type Controllers = typeof import('./overlay-controllers');

/**
 * Makes the framework's alerts, toasts and spinners. They weigh a good part of what the first screen does and
 * it needs none of them, so they are fetched apart.
 */
@Injectable({ providedIn: 'root' })
export class OverlaysService {
  private readonly injector = inject(Injector);
  private controllers?: Promise<Controllers>;

  constructor() {
    for (const kind of ['Alert', 'Loading', 'Modal']) {
      document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(freePage));
    }
  }

  /** For the moment when the first screen can be used: the alert of a lost connection must be here by then. */
  async preload(): Promise<void> {
    await this.load();
  }

  async alert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const { AlertController } = await this.load();
    return this.injector.get(AlertController).create(options);
  }

  async loading(options: LoadingOptions): Promise<HTMLIonLoadingElement> {
    const { LoadingController } = await this.load();
    return this.injector.get(LoadingController).create(options);
  }

  async toast(options: ToastOptions): Promise<HTMLIonToastElement> {
    const { ToastController } = await this.load();
    return this.injector.get(ToastController).create(options);
  }

  private load(): Promise<Controllers> {
    this.controllers ??= import('./overlay-controllers').catch((failure) => {
      this.controllers = undefined;
      throw failure;
    });
    return this.controllers;
  }
}

/**
 * The framework hides the page from screen readers beneath an overlay. When two overlays overlap as they close,
 * each takes the other for still open and the page stays hidden.
 */
function freePage(): void {
  if (document.querySelector(':is(ion-alert, ion-loading, ion-modal):not(.overlay-hidden)')) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
