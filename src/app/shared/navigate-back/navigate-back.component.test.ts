/*
 * Drives the real component through its button and its back-key handler, while stubs for the
 * injected services write what they are asked to do into the shared `log`. The tests compare the
 * whole of `log`, so the order of the steps counts as well as their presence. `answer` and
 * `pressBackKey` hold callbacks that the stubs capture, which lets a test decide when the user
 * replies or presses the key.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { provideTranslateService } from '@ngx-translate/core';
import { EventsService } from '@core/events/events.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { beforeEach, expect, test } from 'vitest';
import { NavigateBackComponent } from './navigate-back.component';

let log: string[];
/**
 * Assigned when the component asks its question, so a test must click the button and let it settle
 * before calling this.
 */
let answer: (isSure: boolean) => void;
let pressBackKey: () => void;

async function show(inputs: { isConfirmationNotRequired?: boolean; previousRoute?: string } = {}) {
  const fixture = TestBed.createComponent(NavigateBackComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  await fixture.whenStable();
  const button: HTMLElement = fixture.nativeElement.querySelector('#cancelNavigateBack');
  // A timer callback runs after the promise callbacks that are already queued, so `cancel()` has
  // got as far as it can when this resolves.
  return { button, settled: () => new Promise((resolve) => setTimeout(resolve)) };
}

beforeEach(() => {
  log = [];
  const confirms = () => (log.push('asks'), new Promise<boolean>((resolve) => (answer = resolve)));
  const subscribeWithPriority = (_: number, press: (goBack: () => void) => void) => {
    pressBackKey = () => press(() => log.push('page before'));
    return { unsubscribe: () => undefined };
  };
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: AlertsService, useValue: { confirms } },
      { provide: EventsService, useValue: { publish: (channel: string) => log.push(channel) } },
      { provide: LayoutService, useValue: { getPlatform: () => 'android' } },
      { provide: NavigatorService, useValue: { backTo: async (path: string) => log.push(path) } },
      { provide: PageService, useValue: { navigateBack: () => log.push('page before') } },
      { provide: PaymentRoutesService, useValue: { getStartRoute: () => '/movil/compras' } },
      { provide: Platform, useValue: { backButton: { subscribeWithPriority } } },
    ],
  });
});

test.each([
  [true, ['asks', 'CANCEL_CLICKED', 'reset_form', '/movil/compras']],
  [false, ['asks']],
])('cancels a payment only if the user confirms it (%s)', async (isSure, expected) => {
  const { button, settled } = await show();
  button.click();
  // This click comes while the question is still open. `isAsking` makes `cancel()` return early,
  // so 'asks' is logged once, not twice.
  button.click();
  await settled();
  answer(isSure);
  await settled();
  expect(log).toEqual(expected);
});

test('the button goes back without a question if nothing would be lost', async () => {
  // Without a question `cancel()` awaits nothing, so `log` is complete as soon as the click
  // returns.
  (await show({ isConfirmationNotRequired: true })).button.click();
  expect(log).toEqual(['CANCEL_CLICKED', 'page before']);
});

test('ignores the back key until the user has answered the question', async () => {
  const { button, settled } = await show();
  button.click();
  await settled();
  pressBackKey();
  answer(false);
  await settled();
  expect(log).toEqual(['asks']);
  // The answer has reset `isAsking`, so the same key press now reaches `goBack`.
  pressBackKey();
  expect(log).toEqual(['asks', 'page before']);
});
