/*
 * Shows a link either as a menu row or as a card with picture, text and button, depending on one
 * input. Both forms call the same handler, which opens the address through the browser service and
 * reports the click. Missing data become an empty object in one computed value, so neither the
 * template nor the handler has to check for them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { MenuRowComponent } from '../menu-row/menu-row.component';

/** Link to a web page, as the account's template describes it. */
export interface WebLink {
  title?: string | null;
  url?: string | null;
  icon?: string | null;
  image?: string | null;
  description?: string | null;
  button?: string | null;
  externalBrowser?: boolean | null;
  redirect?: string | null;
}

/** Link to a web page of the operator: a widget or, on the tab "Más", a menu entry. */
@Component({
  selector: 'kelda-webviews-component',
  imports: [IonButton, MenuRowComponent],
  template: `
    @if (isListView()) {
      <kelda-menu-row
        [buttonId]="titleId() + 'DynamicItemClick'"
        [icon]="link().icon"
        [text]="link().title"
        (chosen)="onDynamicItemClick()"
      />
    } @else {
      <section class="card">
        @if (link().image) {
          <img class="picture" [src]="link().image" alt="" />
        }
        <h2 [id]="titleId() + 'TitleId'">{{ link().title }}</h2>
        @if (link().description) {
          <p [id]="titleId() + 'SubTitle'">{{ link().description }}</p>
        }
        <div class="card-actions">
          <ion-button class="tonal" [id]="titleId() + 'DynamicItemClick'" (click)="onDynamicItemClick()">
            {{ link().button || 'VER DETALLES' }}
            <span class="visually-hidden">{{ link().title }}</span>
          </ion-button>
        </div>
      </section>
    }
  `,
  styles: `
    .card {
      margin-bottom: var(--space-4);
    }

    .picture {
      width: 100%;
      margin-bottom: var(--space-3);
      border-radius: var(--radius-small);
    }
  `,
})
export class WebviewsComponentComponent {
  private readonly browser = inject(BrowserService);
  private readonly tracking = inject(TrackingService);

  readonly data = input<WebLink | null>();
  readonly isListView = input(false);
  protected readonly link = computed(() => this.data() ?? {});
  /**
   * Prefix of the element ids, which must not contain white space: 'Mi Plan' gives 'miplan', and
   * the button's id is then 'miplanDynamicItemClick'.
   */
  protected readonly titleId = computed(() => (this.link().title ?? '').replace(/\s/g, '').toLowerCase());

  protected onDynamicItemClick(): void {
    const { title, url, button, externalBrowser, redirect } = this.link();
    // A missing or null flag counts as not external: the target stays undefined and the last
    // argument below is true. For an external link they are '_system' and false.
    const target = externalBrowser ? '_system' : undefined;
    void this.browser.openBrowser(url, title ?? '', target, !externalBrowser);
    // Missing parts are left out before joining, so the title 'Ayuda' without a button text gives
    // 'Ayuda' with no trailing space.
    const flag = [title, button].filter(Boolean).join(' ');
    this.tracking.segmentTrack('Webview Clicked', { flag, webview_path: redirect, journey: 'webview' });
  }
}
