import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DataEventsService } from '@core/events/data-events.service';
import { DESKTOP_WIDTH } from '@core/names/limits';
import type { TabTemplate } from '@core/records/account';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { ownPageName } from '@core/ui/own-page';
import { itemsOfPage } from './template-page';
import { type CreatedWidget, WidgetSlotComponent } from './widget-slot.component';
import { WIDGETS } from './widgets';

const oneColumnPages = ['mas', 'compras'];

/**
 * Fills a page with the widgets that the account's template lists for it. All of them are created anew when the
 * account, its template or the refresh stamp changes, and after a payment: a page that is covered then does so when
 * it is drawn again, by whatever way the user comes back to it.
 */
@Component({
  selector: 'kelda-master-component',
  imports: [WidgetSlotComponent],
  template: `
    @for (column of columns(); track $index) {
      <div class="column">
        @for (widget of column; track widget.key) {
          <kelda-widget-slot [widget]="widget" />
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--space-4);
    }

    .column {
      flex: 1 1 0;
      min-width: 0;
    }

    /* Rows of a menu that follow each other share a card. */
    kelda-widget-slot:has(kelda-menu-row) {
      padding-inline: var(--space-4);
      border-radius: var(--radius) var(--radius) 0 0;
      background: var(--color-surface);
      box-shadow: var(--shadow);

      + kelda-widget-slot:has(kelda-menu-row) {
        border-top: 1px solid var(--color-line);
        border-start-start-radius: 0;
        border-start-end-radius: 0;
      }

      &:not(:has(+ kelda-widget-slot kelda-menu-row)) {
        border-end-start-radius: var(--radius);
        border-end-end-radius: var(--radius);
        margin-bottom: var(--space-4);
      }
    }

    /* What is missing is asked for together: one retry is enough. */
    .missing ~ .missing {
      display: none;
    }
  `,
})
export class MasterComponentComponent {
  private readonly widgets = inject(WIDGETS);
  private readonly appVersion = inject(SETTINGS).appVersion;
  private readonly paidAt = inject(PurchaseStateService).paidAt;
  private readonly pageName = ownPageName();
  private renderings = 0;
  private readonly template = toSignal(inject(DataEventsService).getDataEvent('templates_api_data'));

  /** The number of the account whose template is shown. */
  readonly account = input('');
  /** The time in milliseconds of the last wish for fresh data; empty while there is none. */
  readonly refreshCard = input<number | ''>('');

  protected readonly columns = linkedSignal<Wish, CreatedWidget[][]>({
    source: () => ({
      account: this.account(),
      template: this.template(),
      stamp: this.refreshCard(),
      paidAt: this.paidAt(),
    }),
    computation: ({ account, template, stamp, paidAt }, previous) => {
      const isShown = previous?.source.account === account && previous.source.template === template;
      const refreshedAt = (isShown && stamp !== previous.source.stamp && stamp) || undefined;
      if (isShown && !refreshedAt && paidAt === previous.source.paidAt) return previous.value;
      return account && template ? this.createColumns(template, refreshedAt) : [];
    },
  });

  /** The template has come, and nothing in it is for this page. */
  readonly isEmpty = computed(() => Boolean(this.account() && this.template()) && !this.columns().flat().length);

  private createColumns(template: TabTemplate, refreshedAt?: number): CreatedWidget[][] {
    const { pageName } = this;
    const rendering = ++this.renderings;
    const created = itemsOfPage(template, pageName, this.appVersion)
      // A newer app's widget is left out, and all others still show.
      .filter(({ name }) => Object.hasOwn(this.widgets, name))
      .map(({ name, item }, index): CreatedWidget => {
        const { inputs, ...row } = this.widgets[name];
        return { ...row, key: `${rendering}/${index}`, inputs: inputs?.(item, { pageName, refreshedAt }) };
      });
    if (window.innerWidth < DESKTOP_WIDTH || oneColumnPages.includes(pageName)) return [created];
    return [0, 1].map((column) => created.filter((_, index) => index % 2 === column));
  }
}

interface Wish {
  account: string;
  template: TabTemplate | null | undefined;
  stamp: number | '';
  paidAt: number | undefined;
}
