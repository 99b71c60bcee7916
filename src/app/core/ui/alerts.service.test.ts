/*
 * Runs `AlertsService` against fake alerts, which are plain elements with the title and message
 * nodes that the service renames and fills. The overlay fake records each alert in `open`, in
 * order of opening, so that tests can read its options and end it with `dismiss` or `leave`. An
 * alert stays in the document until it is dismissed, and so affects the ids of later ones.
 */
import { TestBed } from '@angular/core/testing';
import type { AlertOptions } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { SETTINGS } from '../settings';
import { AlertsService } from './alerts.service';
import { OverlaysService } from './overlays.service';

/** Fake of an open alert. `leave` simulates a press on one of its buttons. */
function fakeAlert(options: AlertOptions) {
  const element = document.createElement('div');
  element.innerHTML = `<div aria-labelledby="hdr" aria-describedby="msg">
    <h2 id="hdr" class="alert-title"></h2><div id="msg" class="alert-message"></div></div>`;
  document.body.append(element);
  let leave: (left: { role?: string; data?: unknown }) => void = () => undefined;
  const left = new Promise<{ role?: string; data?: unknown }>((resolve) => (leave = resolve));
  // Removing the element frees the fixed ids for the next alert. The empty result has no role, as
  // when no button was pressed.
  const dismiss = vi.fn(async () => {
    element.remove();
    leave({});
  });
  return Object.assign(element, { options, leave, dismiss, present: async () => undefined, onDidDismiss: () => left });
}

describe('AlertsService', () => {
  let open: ReturnType<typeof fakeAlert>[];
  let alerts: AlertsService;
  let dataEvents: DataEventsService;

  beforeEach(() => {
    // An alert left over from an earlier test would still hold `titleId` and `messageID`, so a new
    // one would not receive them.
    document.body.replaceChildren();
    open = [];
    const alert = async (options: AlertOptions) => {
      const made = fakeAlert(options);
      open.push(made);
      return made;
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: OverlaysService, useValue: { alert } },
        { provide: TranslateService, useValue: { instant: (key: string) => key } },
        { provide: SETTINGS, useValue: { countryCode: 'GT' } },
      ],
    });
    alerts = TestBed.inject(AlertsService);
    dataEvents = TestBed.inject(DataEventsService);
  });

  // Reads the event's current value. It arrives during `subscribe`, so unsubscribing at once loses
  // nothing.
  const closeKey = () => {
    let value: unknown;
    dataEvents
      .getDataEvent('CLOSE_SESSION_LOGOUT_POPUP')
      .subscribe((last) => (value = last))
      .unsubscribe();
    return value;
  };

  test('renders the markup of a message, but removes scripts', async () => {
    await alerts.presentCustomAlert('', 'Lee los <a href="https://norvo.test">términos</a><script>run()</script>', []);
    expect(open[0]?.querySelector('#messageID')?.innerHTML).toBe('Lee los <a href="https://norvo.test">términos</a>');
  });

  test('the event "CLOSE_SESSION_LOGOUT_POPUP" closes the open alert, or else the next one', async () => {
    // The value is stored before an alert exists, so the first alert receives it on subscribing
    // and resets it to null. Without that reset, the second alert would close at once too.
    dataEvents.setDataEvent('CLOSE_SESSION_LOGOUT_POPUP', true);
    await alerts.presentCustomAlert('', 'first', []);
    expect(open[0].dismiss).toHaveBeenCalledOnce();
    expect(closeKey()).toBeNull();

    await alerts.presentCustomAlert('', 'second', []);
    expect(open[1].dismiss).not.toHaveBeenCalled();
    dataEvents.setDataEvent('CLOSE_SESSION_LOGOUT_POPUP', true);
    expect(open[1].dismiss).toHaveBeenCalledOnce();
    expect(closeKey()).toBeNull();
  });

  test('leaves the event "CLOSE_SESSION_LOGOUT_POPUP" to other listeners if no alert is open', async () => {
    await alerts.presentCustomAlert('', 'gone', []);
    // Waiting lets the service's `onDidDismiss` callback unsubscribe before the event is sent
    // again.
    await open[0].dismiss();
    dataEvents.setDataEvent('CLOSE_SESSION_LOGOUT_POPUP', true);
    expect(closeKey()).toBe(true);
  });

  test('gives the first open alert fixed ids, and keeps every alert named for screen readers', async () => {
    await alerts.presentSimpleAlert('one');
    await alerts.presentSimpleAlert('two');
    expect(open[0].options.buttons).toMatchObject([{ text: 'OK', id: 'OKBtn' }]);
    const named = open[0].querySelector('[aria-labelledby]');
    expect(document.getElementById(named?.getAttribute('aria-labelledby') ?? '')?.className).toBe('alert-title');
    expect(document.querySelectorAll('#titleId')).toHaveLength(1);
    // The first alert is still open and holds `titleId`, so the second keeps its own id.
    expect(open[1].querySelector('[aria-labelledby]')?.getAttribute('aria-labelledby')).toBe('hdr');
  });

  test.each([
    ['confirm', '50212345'],
    ['cancel', undefined],
  ])('asks which number of a contact to use: %s', async (role, answer) => {
    // Don't await the answer here, because it settles only after `leave` is called below.
    const asked = alerts.presentAlertRadio([{ value: '+502 (5021) 23-45' }, { value: '+50277778888' }]);
    await vi.waitFor(() => expect(open).toHaveLength(1));
    // Only the leading 502 is the dialling prefix: "+502 (5021) 23-45" becomes 50212345, although
    // the rest starts with 502 again.
    expect(open[0].options.inputs).toMatchObject([
      { name: 'radio0', label: '+502 (5021) 23-45', value: '50212345', checked: true },
      { name: 'radio1', value: '77778888', checked: false },
    ]);
    // Both rows pass a number, so the cancelled one shows that the role decides the answer, not
    // the data.
    open[0].leave({ role, data: { values: '50212345' } });
    await expect(asked).resolves.toBe(answer);
  });
});
