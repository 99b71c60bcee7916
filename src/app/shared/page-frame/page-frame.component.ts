import { Component, inject, input, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import type { AlertExtras } from '@core/events/bus-messages';
import type { AlertKind } from '@core/events/event-emit.service';
import type { PageAlert } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { PageService } from '@core/ui/page.service';
import { TabheaderComponent } from '../account-header/tabheader.component';
import { AlertComponent } from '../alert/alert.component';
import { NavigateWebBackComponent } from '../navigate-web-back/navigate-web-back.component';
import { TitleBarComponent } from './title-bar.component';

/**
 * Frames a page of the signed-in user outside the tabs: title, way back, banner, and the card with what it holds.
 * A footer, or what else isn't part of the card, stands in an element with the attribute `below`.
 *
 *     private readonly frame = viewChild.required(PageFrameComponent);
 *     this.frame().show('error', failureText(failure, 'PROFILE.ERROR'));
 */
@Component({
  selector: 'kelda-page-frame',
  imports: [AlertComponent, IonContent, NavigateWebBackComponent, TabheaderComponent, TitleBarComponent, TranslatePipe],
  templateUrl: './page-frame.component.html',
  styleUrl: './page-frame.component.scss',
  // A title written as an attribute would pop up over the page, too.
  host: { '[attr.title]': 'null' },
})
export class PageFrameComponent implements PageAlert {
  private readonly alert = viewChild.required(AlertComponent);
  private readonly page = inject(PageService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** A text or its key. */
  readonly title = input<string | null>('');
  readonly hasWayBack = input(true);
  /** What the way back does; otherwise it leads to the page before. */
  readonly back = input<() => unknown>(() => this.page.navigateBack());

  show(type: AlertKind, text: string, extras?: AlertExtras): void {
    this.alert().show(type, text, extras);
  }

  hideAlert(): void {
    this.alert().hideAlert();
  }

  keepShowing(text: string | undefined): void {
    this.alert().keepShowing(text);
  }
}
