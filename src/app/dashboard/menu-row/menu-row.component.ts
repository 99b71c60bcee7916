/*
 * Draws a button from an icon address and a text whose inputs accept values of any type, and emits
 * an event when it is clicked. A missing text or icon, or an image that fails to load, is replaced
 * by a default.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';

const DEFAULT_ICON = 'assets/imgs/menu-list-imgs/pq-rs.png';

/** Menu entry of the tab "Más": an icon and a text. */
@Component({
  selector: 'kelda-menu-row',
  template: `
    <button type="button" class="row leads-on" [id]="buttonId()" (click)="chosen.emit()">
      <img class="icon" [src]="source()" alt="" (error)="source.set(defaultIcon)" />
      <span>{{ text() || 'Ver detalles' }}</span>
    </button>
  `,
  styles: `
    .row {
      display: flex;
      align-items: center;
      gap: var(--space-3);
      width: 100%;
      min-height: 56px;
      padding-block: var(--space-2);
      font-size: inherit;
      text-align: start;
      overflow-wrap: anywhere;
    }
  `,
})
export class MenuRowComponent {
  protected readonly defaultIcon = DEFAULT_ICON;
  readonly buttonId = input.required<string>();
  readonly icon = input<unknown>();
  readonly text = input<unknown>();
  readonly chosen = output();

  /**
   * Anything but a non-empty string leads to the default icon.
   */
  private readonly iconAddress = computed(() => {
    const icon = this.icon();
    return typeof icon === 'string' && icon ? icon : DEFAULT_ICON;
  });
  /**
   * A linked signal can be written, so the template can swap in the default icon when loading
   * fails. A different icon address later replaces that fallback.
   */
  protected readonly source = linkedSignal(() => this.iconAddress());
}
