import { Component, input } from '@angular/core';

/** Tops up a line: the own one, or another whose number was given. */
@Component({
  selector: 'kelda-recargas',
  template: '',
})
export class RecargasComponent {
  /** Changes whenever the page around it was pulled to refresh. */
  readonly refreshCard = input<unknown>();
  readonly activeTab = input<string>();
}
