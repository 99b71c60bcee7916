/*
 * Tests the alert banner through its public methods, its outputs and the page that it draws. Each
 * test gets a new banner, whose outputs are written to `clicks` in the order in which they fire.
 * The layout is a signal that a test can change while the banner is open.
 */
import { signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { TrackingService } from '@core/analytics/tracking.service';
import { EventsService } from '@core/events/events.service';
import { LayoutService } from '@core/ui/layout.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { AlertComponent } from './alert.component';

const isDesktop = signal(false);
const segmentTrack = vi.fn();
let fixture: ComponentFixture<AlertComponent>;
let alert: AlertComponent;
let page: HTMLElement;
let clicks: string[];

// The signal and the mock are shared by all tests, so they are reset here. Otherwise the layout
// and the tracked messages of one test would carry over to the next.
beforeEach(() => {
  isDesktop.set(false);
  segmentTrack.mockReset();
  clicks = [];
  TestBed.configureTestingModule({
    providers: [
      { provide: LayoutService, useValue: { isDesktop } },
      { provide: TrackingService, useValue: { segmentTrack } },
    ],
  });
  fixture = TestBed.createComponent(AlertComponent);
  alert = fixture.componentInstance;
  page = fixture.nativeElement;
  // The output passes either a DOM event or a string, which gives "close click" or "close cancel".
  alert.closeClicked.subscribe((cause) => clicks.push(`close ${cause instanceof Event ? cause.type : cause}`));
  alert.primaryClicked.subscribe(() => clicks.push('primary'));
  alert.reciveSeconderyClick.subscribe(() => clicks.push('secondary'));
});

const drawn = () => fixture.whenStable();
const buttons = () => [...page.querySelectorAll('button')];

test('shows formatted text without scripts, and can be closed', async () => {
  alert.show('success', 'Listo.<br><b>Gracias</b><script>run()</script><img src="x" onerror="run()">');
  await drawn();
  // The script is removed together with its content, and the image loses only its `onerror`
  // handler, while harmless formatting stays.
  expect(page.querySelector('[role=alert]')?.innerHTML).toBe('Listo.<br><b>Gracias</b><img src="x">');

  buttons()[0]?.click();
  await drawn();
  expect(page.textContent).toBe('');
  expect(clicks).toEqual(['close click']);
});

test('shows the text beside a link as plain text', async () => {
  alert.show('info', '<b>Lee</b>', { link: { linkUrl: 'https://norvo.test/ayuda', linkText: 'más' } });
  await drawn();
  expect(page.querySelector('[role=alert]')?.textContent?.trim()).toBe('<b>Lee</b> más');
});

test('hides the banner when one of its buttons is pressed, and tells the page which one', async () => {
  const asked = { closeButton: false, seconderyButton: { text: 'NO' }, primaryButton: { text: 'SÍ' } };
  // The index matches the order of the buttons: 0 is "NO", 1 is "SÍ". This works because
  // `closeButton: false` leaves no other button in the banner.
  for (const [position, name] of ['secondary', 'primary'].entries()) {
    alert.show('warning', '¿Seguimos?', asked);
    await drawn();
    expect(buttons().map((button) => button.textContent)).toEqual(['NO', 'SÍ']);
    buttons()[position]?.click();
    expect(alert.isShown()).toBe(false);
    // Removes the entry as well, so that the next round checks only its own click.
    expect(clicks.pop()).toBe(name);
  }
});

// The first message is replaced before it is ever drawn, yet it is tracked too. The exact text
// "Dos" proves that the button "OTRA VEZ" has gone with it.
test('replaces a message together with its buttons, and tracks both messages', async () => {
  alert.show('error', 'Uno', { primaryButton: { text: 'OTRA VEZ' } });
  alert.show('info', 'Dos');
  await drawn();
  expect(page.textContent).toBe('Dos');
  expect(segmentTrack.mock.calls.map(([, message]) => message)).toEqual([
    { message: 'Uno', message_type: 'error' },
    { message: 'Dos', message_type: 'info' },
  ]);
});

test('closes every banner when the account changes, even one that shows nothing', () => {
  // Sent while nothing is shown, and still reported as closed, hence the two entries at the end.
  TestBed.inject(EventsService).publish('event', 'cancel');
  alert.show('error', 'Sin saldo');
  TestBed.inject(EventsService).publish('event', 'cancel');
  expect(alert.isShown()).toBe(false);
  expect(clicks).toEqual(['close cancel', 'close cancel']);
});

test('adapts an open banner to the layout, and keeps its text', async () => {
  fixture.componentRef.setInput('width', '500px');
  alert.show('error', 'Sin saldo');
  await drawn();
  // Functions instead of constants, so that the elements are looked up again after the layout has
  // changed.
  const box = () => page.querySelector<HTMLElement>('.kelda-error-alert');
  const icon = () => page.querySelector('img')?.getAttribute('src');
  // On mobile the given width is ignored, so the inline style stays empty.
  expect([box()?.style.width, icon()]).toEqual(['', 'assets/imgs/alert/error.svg']);
  isDesktop.set(true);
  await drawn();
  expect([box()?.style.width, icon()]).toEqual(['500px', 'assets/imgs/alert/web-error.svg']);
  expect(page.textContent).toContain('Sin saldo');
});

test('closes a success message at the first tap after it could be read, but no other message', async () => {
  // Replaces only the `performance` clock. Other timers remain real, so waiting for the drawing
  // still works.
  vi.useFakeTimers({ toFake: ['performance'] });
  const tap = () => document.body.click();
  // Returns whether the banner is still shown after a tap at once, after a tap on the banner
  // itself 5 seconds later, and after a tap outside it.
  const shownAfterTap = async (...message: Parameters<AlertComponent['show']>) => {
    alert.show(...message);
    await drawn();
    tap();
    const isShownAtOnce = alert.isShown();
    vi.advanceTimersByTime(5000);
    // Clicks the element around the button, because the button itself would close the banner.
    buttons()[0]?.parentElement?.click();
    const isShownAfterTapOnItself = alert.isShown();
    tap();
    return [isShownAtOnce, isShownAfterTapOnItself, alert.isShown()];
  };
  expect(await shownAfterTap('success', 'Tarjeta eliminada')).toEqual([true, true, false]);
  expect(await shownAfterTap('error', 'Sin saldo')).toEqual([true, true, true]);
  // A success message with a button of its own stays open, since it waits for an answer.
  expect(await shownAfterTap('success', 'Listo', { primaryButton: { text: 'VER' } })).toEqual([true, true, true]);
  vi.useRealTimers();
});
