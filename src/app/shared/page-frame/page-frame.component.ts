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
 * Frame of a signed-in user's page outside the tabs: title, back button, banner, and a card with the page's content.
 * Elements with the attribute `below`, such as a footer, appear below the card.
 *
 *     private readonly frame = viewChild.required(PageFrameComponent);
 *     this.frame().show('error', failureText(failure, 'PROFILE.NAME_ERROR'));
 */
@Component({
  selector: 'kelda-page-frame',
  imports: [AlertComponent, IonContent, NavigateWebBackComponent, TabheaderComponent, TitleBarComponent, TranslatePipe],
  templateUrl: './page-frame.component.html',
  styleUrl: './page-frame.component.scss',
  // Remove the attribute `title` from the element, because browsers would show it as a tooltip over the whole page.
  host: { '[attr.title]': 'null' },
})
export class PageFrameComponent implements PageAlert {
  private readonly alert = viewChild.required(AlertComponent);
  private readonly page = inject(PageService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** Title of the page, as a text or its translation key. */
  readonly title = input<string | null>('');
  readonly hasBackButton = input(true);
  /** Action of the back button. By default it opens the previous page. */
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
