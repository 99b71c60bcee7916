import { Injectable, Injector, inject } from '@angular/core';
import type { AlertOptions, LoadingOptions, ToastOptions } from '@ionic/angular';

type Controllers = typeof import('./overlay-controllers');

/**
 * Creates the framework's alerts, toasts and spinners. Their code is large and the first screen needs none of them, so
 * it is loaded separately.
 */
@Injectable({ providedIn: 'root' })
export class OverlaysService {
  private readonly injector = inject(Injector);
  private controllers?: Promise<Controllers>;

  constructor() {
    for (const kind of ['Alert', 'Loading', 'Modal']) {
      document.addEventListener(`ion${kind}DidDismiss`, () => setTimeout(unhidePage));
    }
  }

  /**
   * Loads the code of alerts early, because without a connection the app could not load it to say that the connection
   * is lost.
   */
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
 * Makes the page readable for screen readers once no alert, modal or loading overlay is open. The framework hides the
 * page beneath them. When two of them close at the same time, each counts the other as still open, and the page would
 * stay hidden.
 */
function unhidePage(): void {
  if (document.querySelector(':is(ion-alert, ion-loading, ion-modal):not(.overlay-hidden)')) return;
  document.querySelector('ion-router-outlet')?.removeAttribute('aria-hidden');
  document.body.classList.remove('backdrop-no-scroll');
}
