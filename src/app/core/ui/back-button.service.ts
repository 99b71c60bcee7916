import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { Subscription } from 'rxjs';
import { LayoutService } from './layout.service';

/** Keeps the back button of Android devices from leaving a page that must be finished. */
@Injectable({ providedIn: 'root' })
export class BackButtonService {
  private readonly platform = inject(Platform);
  private readonly layout = inject(LayoutService);
  private held?: Subscription;

  /** Runs `instead` when the user presses the back button of an Android device. */
  preventBackNavigationAndroid(instead: () => void = () => undefined): void {
    if (this.layout.getPlatform() !== 'android') return;
    this.held?.unsubscribe();
    // Use the lowest priority, so that the button still closes an open alert or the menu first.
    this.held = this.platform.backButton.subscribeWithPriority(0, () => instead());
  }

  unsubscribeAndroidBackPrevent(): void {
    this.held?.unsubscribe();
    this.held = undefined;
  }
}
