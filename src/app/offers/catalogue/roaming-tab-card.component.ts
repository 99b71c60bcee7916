/*
 * Draws one category as a series of cards, one for each subcategory, below an optional heading. It
 * keeps no state of its own: each subcategory carries its own fold signal, and the title and
 * configuration are passed unchanged to every card.
 */
import { Component, input } from '@angular/core';
import type { AvailableOffers } from '@core/records/offers';
import { FloatingTabCardComponent } from './floating-tab-card.component';
import type { ShownCategory } from './shown-sections';

/** Category whose offers are grouped into subcategories, such as roaming offers by destination. */
@Component({
  selector: 'kelda-roaming-tab-card',
  imports: [FloatingTabCardComponent],
  template: `
    @if (category().show) {
      <h2>{{ category().label }}</h2>
    }
    @for (subcategory of category().subcategories; track $index) {
      <kelda-floating-tab-card
        isSubcategory
        [attr.data-index]="$index"
        [group]="subcategory"
        [hasHeader]="subcategory.show"
        [mainCategoryTitle]="mainCategoryTitle()"
        [config]="config()"
      />
    }
  `,
  styles: `
    :host {
      display: block;
    }

    h2 {
      margin: 0 0 var(--space-2);
    }

    kelda-floating-tab-card + kelda-floating-tab-card {
      margin-top: var(--space-1);
      padding-top: var(--space-3);
      border-top: 1px solid var(--color-line);
    }
  `,
})
export class RoamingTabCardComponent {
  /**
   * `shownSections` has already removed subcategories whose offers are a text, so the template
   * draws each one without checking. Cards are tracked by position, so a new category reuses them.
   */
  readonly category = input.required<ShownCategory>();
  readonly mainCategoryTitle = input('');
  readonly config = input<AvailableOffers['config']>();
}
