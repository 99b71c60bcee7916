import { Component, input, output } from '@angular/core';
import { WayBackDirective } from '../way-back/way-back.directive';

/** Bar at the top of phone pages outside the tabs. */
@Component({
  selector: 'kelda-title-bar',
  imports: [WayBackDirective],
  template: `
    <header>
      @if (hasWayBack()) {
        <button type="button" keldaWayBack [id]="backId()" class="icon-button" (click)="back.emit()">
          <img src="assets/imgs/back-arrow.png" alt="Volver" />
        </button>
      }
      <h1>{{ title() }}</h1>
    </header>
  `,
  styleUrl: './title-bar.component.scss',
})
export class TitleBarComponent {
  readonly title = input<string>('');
  readonly hasWayBack = input(true);
  readonly backId = input('onBackPress');
  readonly back = output();
}
