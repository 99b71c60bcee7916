/*
 * Checks which widgets a page creates from a template, how it arranges them, and when it creates
 * them again. `page` sets up the component and returns functions that publish a template, set
 * inputs and read the result. `shown` returns one text for each column that isn't empty, while
 * `created` counts the instances, which tells a new widget from one that was merely moved or
 * updated. The table `widgets` is shared by the tests, and two of them add an entry to it.
 */
import { Component, ErrorHandler, type Type, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { beforeEach, expect, test, vi } from 'vitest';
import { Subject } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';
import { DataEventsService } from '@core/events/data-events.service';
import type { TabTemplate } from '@core/records/account';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { MasterComponentComponent } from './master-component.component';
import { WIDGETS, type WidgetTable } from './widgets';

let created: string[];

/**
 * The space at the end separates the widgets in the joined text of a column, and the time follows
 * the name directly: "A7" is widget A, created by the refresh at 7.
 */
@Component({ template: '{{ name() }}{{ refreshedAt() }} ' })
class Widget {
  readonly name = input('');
  readonly refreshedAt = input<number>();
  constructor() {
    created.push('one');
  }
}

const row = (load: () => Promise<Type<unknown>> = async () => Widget): WidgetTable[string] => ({
  load,
  height: 100,
  // The name comes from the template's item and the time from the context of the rendering, so the
  // text of a widget shows both.
  inputs: ({ data }, { refreshedAt }) => ({ name: data?.component, refreshedAt }),
});
const widgets: Record<string, WidgetTable[string]> = { A: row(), B: row(), C: row() };

const templateOf = (...components: string[]): TabTemplate => ({
  data: [
    {
      pageType: 'consumos',
      items: components.map((component) => ({
        componentType: 'NativeComponent',
        supportedVersions: { min: '', max: '' },
        data: { component },
      })),
    },
  ],
});

function page(url = '/movil/consumos') {
  const errors = { handleError: vi.fn() };
  const network = { changes: new Subject<void>(), isOnline: vi.fn(() => true) };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: Router, useValue: { url } },
      { provide: SETTINGS, useValue: { appVersion: '4.0.0' } },
      { provide: WIDGETS, useValue: widgets },
      { provide: ErrorHandler, useValue: errors },
      { provide: NetworkInfo, useValue: network },
    ],
  });
  // The providers must be complete before this line, because the first injection fixes the
  // configuration of TestBed.
  const events = TestBed.inject(DataEventsService);
  const fixture = TestBed.createComponent(MasterComponentComponent);
  const element: HTMLElement = fixture.nativeElement;
  return {
    element,
    errors,
    network,
    publish: (template: TabTemplate | null) => events.setDataEvent('templates_api_data', template),
    bind: (name: 'account' | 'refreshCard', value: unknown) => fixture.componentRef.setInput(name, value),
    shown: async () => {
      await fixture.whenStable();
      // The code of the widgets loads separately, so wait for it, too.
      await new Promise((resolve) => setTimeout(resolve));
      await fixture.whenStable();
      // `keldaColumns` draws the columns in a shadow root, so only the slots know which widget
      // belongs to which column. Without widgets there is no such element, and the result is an
      // empty list.
      const columns = [...(element.querySelector('.columns')?.shadowRoot?.querySelectorAll('slot') ?? [])];
      const texts = columns.map((column) => column.assignedElements().map(({ textContent }) => textContent));
      return texts.map((text) => text.join('').trim()).filter(Boolean);
    },
  };
}

// Stubbing the width again before each test keeps a width set by an earlier test from changing the
// number of columns.
beforeEach(() => {
  created = [];
  vi.stubGlobal('innerWidth', 390);
  vi.stubGlobal('fetch', async () => new Response());
});

test('shows the widgets in the order of the template, without those that this version lacks', async () => {
  const { publish, bind, shown } = page();
  bind('account', '1');
  expect(await shown()).toEqual([]);
  // The table has no Hologram. It has no entry "constructor" either, but a plain lookup would find
  // the one that every object inherits, so this name tests that only own entries count.
  publish(templateOf('B', 'Hologram', 'constructor', 'A'));
  expect(await shown()).toEqual(['B A']);
});

// The two widths lie on either side of the limit. In two columns, the widgets at odd indexes go to
// the second: A (0) and C (2) stay in the first, B (1) moves.
test.each([
  ['/movil/consumos', 1234, ['A C', 'B']],
  ['/movil/consumos', 1233, ['A B C']],
])('arranges the widgets of %s in a window of %d px', async (url, width, columns) => {
  // The width must be set before `page`, because the component works out its columns while it is
  // being created.
  vi.stubGlobal('innerWidth', width);
  const { publish, bind, shown } = page(url);
  bind('account', '1');
  publish(templateOf('A', 'B', 'C'));
  expect(await shown()).toEqual(columns);
});

test('rearranges the widgets when the window changes its width, without creating them again', async () => {
  vi.stubGlobal('innerWidth', 1280);
  const { publish, bind, shown } = page();
  bind('account', '1');
  publish(templateOf('A', 'B', 'C'));
  expect(await shown()).toEqual(['A C', 'B']);

  vi.stubGlobal('innerWidth', 1200);
  // The new width alone changes nothing on the page. This event makes the component compare it
  // with the limit again.
  TestBed.inject(DataEventsService).setDataEvent('browser_resized', true);
  expect(await shown()).toEqual(['A B C']);
  expect(created).toHaveLength(3);
});

test('creates the widgets again for a refresh, but not when the refresh ends', async () => {
  const { publish, bind, shown } = page();
  bind('account', '1');
  bind('refreshCard', 5);
  publish(templateOf('A'));
  expect(await shown()).toEqual(['A']);
  // The stamp 5 was there before the template, so the first rendering carries no time. Only a
  // change of the stamp while the same template is shown counts as a refresh: 5 to 7 gives "A7",
  // and the empty text keeps the widgets as they are.
  bind('refreshCard', 7);
  expect(await shown()).toEqual(['A7']);
  bind('refreshCard', '');
  expect(await shown()).toEqual(['A7']);
  expect(created).toHaveLength(2);
});

test('creates the widgets again when the page is shown again after a payment', async () => {
  const { publish, bind, shown } = page();
  bind('account', '1');
  bind('refreshCard', 5);
  publish(templateOf('A'));
  await shown();
  TestBed.inject(PurchaseStateService).markPaid();
  // A payment creates the widgets again without a refresh time, so the text stays "A" and only the
  // count of 2 shows the difference.
  expect(await shown()).toEqual(['A']);
  bind('refreshCard', '');
  await shown();
  expect(created).toHaveLength(2);
});

test('shows nothing of the previous account after a switch, not even after a refresh', async () => {
  const { publish, bind, shown } = page();
  bind('account', '1');
  publish(templateOf('A'));
  await shown();
  publish(null);
  bind('account', '2');
  bind('refreshCard', 7);
  expect(await shown()).toEqual([]);
  publish(templateOf('B'));
  // The text is "B", not "B7": the stamp changed before this template arrived, so it isn't a
  // refresh of these widgets.
  expect(await shown()).toEqual(['B']);
});

test('does not create a widget whose code arrives after the next rendering', async () => {
  let arrive: (type: Type<unknown>) => void = () => undefined;
  widgets['Slow'] = row(() => new Promise((done) => (arrive = done)));
  const { publish, bind, shown } = page();
  bind('account', '1');
  publish(templateOf('Slow'));
  await shown();
  publish(templateOf('B'));
  await shown();
  // By now the slot that asked for this code is gone. The single instance counted below is B.
  arrive(Widget);
  expect(await shown()).toEqual(['B']);
  expect(created).toHaveLength(1);
});

test('shows the other widgets if the code of one is lost, and loads it later after a press', async () => {
  const load = vi.fn<() => Promise<Type<unknown>>>().mockRejectedValue(new Error('no chunk'));
  widgets['Lost'] = row(load);
  const { publish, bind, shown, element, errors, network } = page();
  bind('account', '1');
  network.isOnline.mockReturnValue(false);
  publish(templateOf('Lost', 'B'));
  expect(await shown()).toEqual(['B']);
  await vi.waitFor(() => expect(element.querySelector('kelda-outline')).not.toBeNull());

  // When the connection is back, the page loads a missing widget again by itself. If that fails, the error handler must
  // not be called, because it could reload the page while the user is doing something else.
  network.isOnline.mockReturnValue(true);
  network.changes.next();
  // The message can take longer to appear than the one second that `waitFor` allows by default.
  await vi.waitFor(() => expect(element.querySelector('[role=alert]')).not.toBeNull(), { timeout: 3000 });
  expect(errors.handleError).not.toHaveBeenCalled();
  // Unlike the automatic attempt, a failed attempt after a press is passed to the error handler.
  element.querySelector('button')?.click();
  await vi.waitFor(() => expect(errors.handleError).toHaveBeenCalledOnce());

  // The row keeps this same mock, so the next press gets the widget without a new template.
  load.mockResolvedValue(Widget);
  element.querySelector('button')?.click();
  await vi.waitFor(async () => expect(await shown()).toEqual(['Lost B']));
});
