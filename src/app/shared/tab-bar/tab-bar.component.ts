import { Component, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { KnownTab } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { tabIcon } from './tab-icons';

/** Tabs of the account: along the bottom of a phone, down the side of a desktop window. */
@Component({
  selector: 'kelda-tab-bar',
  templateUrl: './tab-bar.component.html',
  styleUrl: './tab-bar.component.scss',
  imports: [IonIcon],
  host: { '[class.desktop]': 'isDesktop()' },
})
export class TabBarComponent {
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  readonly tabs = input.required<readonly KnownTab[]>();
  /** Last segment of the open tab's route. */
  readonly selected = input<string>();
  readonly choose = output<KnownTab>();

  protected readonly tabIcon = tabIcon;
}
