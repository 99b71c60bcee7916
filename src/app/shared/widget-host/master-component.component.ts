import { Component, computed, effect, inject, input, linkedSignal, untracked, viewChildren } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import type { TabTemplate } from '@core/records/account';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { storeCardHeights, knownTabsOf } from '@core/tabs/known-tabs';
import { ownPageName } from '@core/ui/own-page';
import { Outlines } from '@shared/outline/outlines.service';
import { PageOutlineComponent } from '@shared/outline/page-outline.component';
import { ColumnsDirective } from './columns.directive';
import { hasTwoColumns, itemsOfPage } from './template-page';
import { type CreatedWidget, WidgetSlotComponent } from './widget-slot.component';
import { WIDGETS } from './widgets';

/**
 * Milliseconds to wait before the heights of loaded widgets are measured, because their pictures appear a little later.
 */
const SETTLING = 500;

/**
 * Fills a page with the widgets that the account's template lists for it. All widgets are created again after a
 * payment, when the user asks for fresh data, and when the account or its template changes. If another page covers this
 * one at that moment, the widgets are created when it is shown again.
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

    /* Successive widgets that are menu entries look like one card. */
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

    /* If several widgets could not be loaded, show only the first message, because its button loads all of them. */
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

  /** Number of the account whose template is shown. */
  readonly account = input('');
  /** Time at which the user last asked for fresh data, in milliseconds, or an empty text if they didn't. */
  readonly refreshCard = input<number | ''>('');

  /** Whether the template is still loading. Until it has loaded, placeholders show the layout of the last visit. */
  readonly isExpected = input(false);
  protected readonly created = linkedSignal<RenderingCause, CreatedWidget[]>({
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

  /** Whether the template has loaded, but lists no widget for this page. */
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
    // Leave out widgets that this version of the app doesn't have.
    const items = itemsOfPage(template, pageName, this.appVersion).filter(({ name }) =>
      Object.hasOwn(this.widgets, name),
    );
    const known = untracked(() => this.knownCards());
    const isSettled = untracked(this.purchase.settledAccount) === untracked(this.account);
    return items.map(({ name, item }, index): CreatedWidget => {
      const { inputs, height, settledHeight, ...row } = this.widgets[name];
      const context = { pageName, refreshedAt };
      const usual = typeof height === 'number' ? height : height(context);
      return {
        ...row,
        height: (isSettled && settledHeight) || (known.length === items.length ? known[index] : usual),
        key: `${rendering}/${index}`,
        position: index,
        inputs: inputs?.(item, context),
      };
    });
  }

  /**
   * Returns the heights that the page's widgets had at the last visit. They are read from storage at each call, because
   * storage doesn't report changes.
   */
  protected knownCards(): readonly number[] {
    const page = this.pageName.toLowerCase();
    return knownTabsOf(this.accounts.planKind()).find(({ pageType }) => pageType === page)?.cards ?? [];
  }

  /** Stores the height of each widget, so that the next visit can reserve its space while it loads. */
  private keepHeights(): void {
    const kind = this.accounts.planKind();
    const heights: (readonly number[])[] = [];
    for (const slot of this.slots()) heights[slot.widget().position] = slot.heights();
    const cards = heights.flat();
    // If all heights are 0, another page covers this one, and the heights say nothing about the widgets.
    if (kind && cards.some(Boolean)) storeCardHeights(kind, this.pageName.toLowerCase(), cards);
  }
}

interface RenderingCause {
  account: string;
  template: TabTemplate | null | undefined;
  stamp: number | '';
  paidAt: number | undefined;
}
