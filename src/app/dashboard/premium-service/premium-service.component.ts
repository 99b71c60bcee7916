import { Component, inject, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { EventEmitService } from '@core/events/event-emit.service';
import { SETTINGS } from '@core/settings';
import { ownPageName } from '@core/ui/own-page';
import type { RemoteComponent, RemoteNews } from '@shared/remote-component/remote-component';
import { RemoteComponentComponent } from '@shared/remote-component/remote-component.component';

const FAILED = 'En este momento no podemos obtener tus servicios premium, intente de nuevo más tarde.';

/** The account's premium services, which a component of the operator's shows. */
@Component({
  selector: 'kelda-premium-service',
  imports: [RemoteComponentComponent, TranslatePipe],
  template: `
    <section class="card" [attr.aria-busy]="isLoading()">
      @if (isLoading()) {
        <img class="spinner" src="assets/imgs/spinner.gif" alt="Cargando" />
      }
      @if (hasFailed()) {
        <h2>{{ 'MORE_MENU.PREMIUM_LINK' | translate }}</h2>
        <button type="button" class="link-button" (click)="tryAgain()">
          {{ 'OFFLINE_SCREEN.BUTTON' | translate }}
        </button>
      }
      <kelda-remote-component
        [class.waiting]="isLoading()"
        [component]="component()"
        family="premium"
        (shown)="hasFailed.set(false); isLoading.set(false)"
        (failed)="fail()"
        (news)="hear($event)"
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

  protected readonly portfolio: RemoteComponent = {
    tagHtml: 'wc-premium-portfolio',
    slug: 'premium',
    scriptUrl: inject(SETTINGS).premiumWebComponentScriptUrl,
  };
  /** A new record is another try. */
  protected readonly component = signal(this.portfolio);
  protected readonly isLoading = linkedSignal({ source: this.component, computation: () => true });
  protected readonly hasFailed = linkedSignal({ source: this.component, computation: () => false });

  protected tryAgain(): void {
    this.eventEmit.hideAlert();
    this.component.set({ ...this.portfolio });
  }

  protected hear(news: RemoteNews): void {
    if (news.kind === 'loading' && news.eventId === 'card_porfolio') this.isLoading.set(news.isLoading);
    if (news.kind === 'message') this.tell(news.text, news.type);
  }

  protected fail(): void {
    this.isLoading.set(false);
    this.hasFailed.set(true);
    this.tell(FAILED, 'error');
  }

  private tell(message: string, type: 'success' | 'error'): void {
    this.eventEmit.showAlert(message, type, this.pageName);
  }
}
