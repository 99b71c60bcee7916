/*
 * Shows a remote web component and covers its waiting time and its failure. Two signals, isLoading
 * and hasFailed, choose between the outline, the error text with a retry button, and the content.
 * The outputs of the remote component set both signals, and its own events can switch the loading
 * state again or raise an alert.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EventEmitService } from '@core/events/event-emit.service';
import { SETTINGS } from '@core/settings';
import { ownPageName } from '@core/ui/own-page';
import type { RemoteComponent, ComponentEvent } from '@shared/remote-component/remote-component';
import { RemoteComponentComponent } from '@shared/remote-component/remote-component.component';
import { OutlineComponent } from '@shared/outline/outline.component';

/** Widget with the account's premium services. The content is a web component of the operator. */
@Component({
  selector: 'kelda-premium-service',
  imports: [OutlineComponent, RemoteComponentComponent, TranslatePipe],
  template: `
    <section class="card" [attr.aria-busy]="isLoading()">
      @if (isLoading()) {
        <kelda-outline />
      }
      @if (hasFailed()) {
        <h2>{{ 'MORE_MENU.PREMIUM_LINK' | translate }}</h2>
        <p role="alert">En este momento no podemos obtener tus servicios premium, intente de nuevo más tarde.</p>
        <button type="button" class="link-button" (click)="tryAgain()">
          {{ 'OFFLINE_SCREEN.BUTTON' | translate }}
        </button>
      }
      <kelda-remote-component
        [class.waiting]="isLoading()"
        [component]="component"
        family="premium"
        (shown)="hasFailed.set(false); isLoading.set(false)"
        (failed)="isLoading.set(false); hasFailed.set(true)"
        (componentEvent)="handleComponentEvent($event)"
      />
    </section>
  `,
  styles: `
    .card {
      margin-bottom: var(--space-4);
    }

    .waiting {
      display: none;
    }
  `,
})
export class PremiumServiceComponent {
  private readonly eventEmit = inject(EventEmitService);
  private readonly pageName = ownPageName();

  /**
   * Can be read only after the view exists, which holds in tryAgain because a click in the
   * template calls it.
   */
  private readonly remote = viewChild.required(RemoteComponentComponent);
  protected readonly component: RemoteComponent = {
    tagHtml: 'wc-premium-portfolio',
    slug: 'premium',
    scriptUrl: inject(SETTINGS).premiumWebComponentScriptUrl,
  };
  /**
   * Starts as true, so the outline shows first. The remote component is in the page meanwhile and
   * is merely hidden by the class 'waiting', so that it can load.
   */
  protected readonly isLoading = signal(true);
  protected readonly hasFailed = signal(false);

  protected tryAgain(): void {
    this.isLoading.set(true);
    this.hasFailed.set(false);
    // Retries on the existing remote component instead of creating a new one. The signals are
    // reset first, so the outline replaces the error text during the attempt.
    this.remote().loadMissing();
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    // Loading events with another eventId are ignored, so they don't hide the whole widget.
    if (event.kind === 'loading' && event.eventId === 'card_porfolio') this.isLoading.set(event.isLoading);
    if (event.kind === 'message') this.eventEmit.showAlert(event.text, event.type, this.pageName);
  }
}
