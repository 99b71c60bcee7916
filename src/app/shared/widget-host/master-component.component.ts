import { Component, computed, effect, inject, input, linkedSignal, untracked, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import type { TabTemplate } from '@core/records/account';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { keepCards, knownTabsOf } from '@core/tabs/known-tabs';
import { ownPageName } from '@core/ui/own-page';
import { Outlines } from '@shared/outline/outlines.service';
import { PageOutlineComponent } from '@shared/outline/page-outline.component';
import { ColumnsDirective } from './columns.directive';
import { hasTwoColumns, itemsOfPage } from './template-page';
import { type CreatedWidget, WidgetSlotComponent } from './widget-slot.component';
import { WIDGETS } from './widgets';

/** Milliseconds in which the pictures of cards that have loaded take their room. */
const SETTLING = 500;

/**
 * Fills a page with the widgets that the account's template lists for it. All of them are created anew when the
 * account, its template or the refresh stamp changes, and after a payment: a page that is covered then does so when
 * it is drawn again, by whatever way the user comes back to it.
 */
@Component({
  selector: 'kelda-master-component',
  imports: [ColumnsDirective, PageOutlineComponent, WidgetSlotComponent],
  template: `
    @if (created().length) {
      <div keldaColumns class="columns" [class.two]="isInTwoColumns()">
        @for (widget of created(); track widget.key) {
          <kelda-widget-slot [widget]="widget" [attr.slot]="isInTwoColumns() && $odd ? 'second' : null" />
        }
      </div>
    } @else if (isExpected() && !template()) {
      <kelda-page-outline [cards]="knownCards()" [pageName]="pageName" />
    }
  `,
  styleUrl: './columns.scss',
  styles: `
    .columns {
      display: flex;
      flex: 1 1 0;
      gap: var(--space-4);
      min-width: 0;

      &::part(first),
      &::part(second) {
        flex: 1 1 0;
        min-width: 0;
      }

      &:not(.two)::part(second) {
        display: none;
      }
    }

    /* Rows of a menu that follow each other share a card. */
    kelda-widget-slot:is(.row, :has(kelda-menu-row)) {
      padding-inline: var(--space-4);
      border-radius: var(--radius) var(--radius) 0 0;
      background: var(--color-surface);
      box-shadow: var(--shadow);

      + kelda-widget-slot:is(.row, :has(kelda-menu-row)) {
        border-top: 1px solid var(--color-line);
        border-start-start-radius: 0;
        border-start-end-radius: 0;
      }

      &:not(:has(+ .row, + kelda-widget-slot kelda-menu-row)) {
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
  private readonly accounts = inject(AccountsService);
  private readonly outlines = inject(Outlines);
  private readonly widgets = inject(WIDGETS);
  private readonly appVersion = inject(SETTINGS).appVersion;
  private readonly purchase = inject(PurchaseStateService);
  protected readonly pageName = ownPageName();
  private renderings = 0;
  private readonly dataEvents = inject(DataEventsService);
  protected readonly template = toSignal(this.dataEvents.getDataEvent('templates_api_data'));
  protected readonly isInTwoColumns = toSignal(
    this.dataEvents.getDataEvent('browser_resized').pipe(map(() => hasTwoColumns(this.pageName))),
    { requireSync: true },
  );

  /** The number of the account whose template is shown. */
  readonly account = input('');
  /** The time in milliseconds of the last wish for fresh data; empty while there is none. */
  readonly refreshCard = input<number | ''>('');

  /** The template is on its way: an earlier one tells how the page will look. */
  readonly isExpected = input(false);
  protected readonly created = linkedSignal<Wish, CreatedWidget[]>({
    source: () => ({
      account: this.account(),
      template: this.template(),
      stamp: this.refreshCard(),
      paidAt: this.purchase.paidAt(),
    }),
    computation: ({ account, template, stamp, paidAt }, previous) => {
      const isShown = previous?.source.account === account && previous.source.template === template;
      const refreshedAt = (isShown && stamp !== previous.source.stamp && stamp) || undefined;
      if (isShown && !refreshedAt && paidAt === previous.source.paidAt) return previous.value;
      return account && template ? this.create(template, refreshedAt) : [];
    },
  });

  /** The template has come, and nothing in it is for this page. */
  readonly isEmpty = computed(() => Boolean(this.account() && this.template()) && !this.created().length);

  private readonly slots = viewChildren(WidgetSlotComponent);

  constructor() {
    effect((onCleanup) => {
      if (this.outlines.areShown() || !this.slots().length) return;
      const settled = setTimeout(() => this.keepHeights(), SETTLING);
      onCleanup(() => clearTimeout(settled));
    });
  }

  private create(template: TabTemplate, refreshedAt?: number): CreatedWidget[] {
    const { pageName } = this;
    const rendering = ++this.renderings;
    // A newer app's widget is left out, and all others still show.
    const items = itemsOfPage(template, pageName, this.appVersion).filter(({ name }) =>
      Object.hasOwn(this.widgets, name),
    );
    const known = untracked(() => this.knownCards());
    const isSettled = untracked(this.purchase.settledAccount) === untracked(this.account);
    return items.map(({ name, item }, index): CreatedWidget => {
      const { inputs, height, settledHeight, ...row } = this.widgets[name];
      const place = { pageName, refreshedAt };
      const usual = typeof height === 'number' ? height : height(place);
      return {
        ...row,
        height: (isSettled && settledHeight) || (known.length === items.length ? known[index] : usual),
        key: `${rendering}/${index}`,
        place: index,
        inputs: inputs?.(item, place),
      };
    });
  }

  /** As they stood last. Storage tells nobody of a change, so it is read each time. */
  protected knownCards(): readonly number[] {
    const page = this.pageName.toLowerCase();
    return knownTabsOf(this.accounts.acountTypeForWebviews()).find(({ pageType }) => pageType === page)?.cards ?? [];
  }

  /** For the next visit. */
  private keepHeights(): void {
    const kind = this.accounts.acountTypeForWebviews();
    const heights: (readonly number[])[] = [];
    for (const slot of this.slots()) heights[slot.widget().place] = slot.heights();
    const cards = heights.flat();
    // A page that another one covers has none.
    if (kind && cards.some(Boolean)) keepCards(kind, this.pageName.toLowerCase(), cards);
  }
}

interface Wish {
  account: string;
  template: TabTemplate | null | undefined;
  stamp: number | '';
  paidAt: number | undefined;
}
