/*
 * Turns a few plain inputs into the data of the shared error card, drawn with the type 'empty',
 * and passes the click on its button to the parent as `buttonClick`.
 */
import { Component, computed, input, output } from '@angular/core';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';

/** Card that offers a service which the line doesn't have yet. The parent component decides what its button does. */
@Component({
  selector: 'kelda-activation-card',
  imports: [ApiErrorCardComponent],
  template: `
    <section class="card">
      <kelda-api-error-card [isError]="card()" (ingresarBtnClick)="buttonClick.emit()" />
    </section>
  `,
  styles: `
    .card {
      margin-bottom: var(--space-4);
    }
  `,
})
export class ActivationCardComponent {
  readonly cardTitle = input('');
  readonly cardDescription = input('');
  readonly iconPath = input.required<string>();
  readonly buttonText = input('');
  readonly showButton = input(true);
  readonly buttonClick = output<void>();

  /**
   * Rebuilt when an input changes. The title is shown even if its text is empty, whereas the
   * button depends on `showButton`, so a parent that needs no action can hide it.
   */
  protected readonly card = computed<ApiErrorCardData>(() => ({
    type: 'empty',
    title: { show: true, value: this.cardTitle() },
    message: this.cardDescription(),
    icon: { src: this.iconPath() },
    ingresarBtn: { show: this.showButton(), name: this.buttonText() },
  }));
}
