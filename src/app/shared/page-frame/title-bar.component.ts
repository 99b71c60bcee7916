import { Component, input, output } from '@angular/core';
import { SingleTapDirective } from '../single-tap/single-tap.directive';

/** Bar with the title and the back button, at the top of phone pages outside the tabs. */
@Component({
  selector: 'kelda-title-bar',
  imports: [SingleTapDirective],
  template: `
    <header>
      @if (hasBackButton()) {
        <button type="button" keldaSingleTap [id]="backId()" class="icon-button" (click)="back.emit()">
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
  readonly hasBackButton = input(true);
  readonly backId = input('onBackPress');
  readonly back = output();
}
