/*
 * Checks when a framed web page counts as loading and which addresses get a frame at all. A new
 * component is created before each test, `open` passes it an address, and `isComing` reads the
 * loading state from the service that the component reports to. `BackLink` takes the place of the
 * real back link, so a press only emits the output that the component listens to.
 */
import { Component, output, input } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { EventsService } from '@core/events/events.service';
import { ReadingService } from '@core/ui/reading.service';
import { beforeEach, describe, expect, test } from 'vitest';
import { NavigateWebBackComponent } from '../navigate-web-back/navigate-web-back.component';
import { WebIframeComponent } from './web-iframe.component';

@Component({
  selector: 'kelda-navigate-web-back',
  template: '<button (click)="actionOnBackClick.emit()">Volver</button>',
})
class BackLink {
  readonly canDisableBackRedirection = input(false);
  readonly actionOnBackClick = output<void>();
}

let fixture: ComponentFixture<WebIframeComponent>;
const isComing = () => TestBed.inject(ReadingService).isReading();
const frame = (): HTMLIFrameElement | null => fixture.nativeElement.querySelector('iframe');

async function open(url: string): Promise<void> {
  // Passes a new object at each call, so repeating an address tests that its text counts, not the
  // object.
  fixture.componentRef.setInput('webViewData', { url, title: 'Ayuda' });
  await fixture.whenStable();
}

beforeEach(() => {
  // The imports must be swapped before the component is created, because TestBed refuses overrides
  // after that.
  TestBed.overrideComponent(WebIframeComponent, {
    remove: { imports: [NavigateWebBackComponent] },
    add: { imports: [BackLink] },
  });
  fixture = TestBed.createComponent(WebIframeComponent);
});

describe('WebIframeComponent', () => {
  test('reports that it is loading until the page has loaded, once for each address', async () => {
    await open('https://help.example/a');
    expect([frame()?.src, isComing()]).toEqual(['https://help.example/a', true]);
    frame()?.dispatchEvent(new Event('load'));
    await fixture.whenStable();
    expect(isComing()).toBe(false);

    await open('https://help.example/a');
    expect(isComing()).toBe(false);
    await open('https://help.example/b');
    expect(isComing()).toBe(true);
  });

  test('stops reporting that it is loading when the user leaves early', async () => {
    await open('https://help.example/a');
    // Destroying the component resolves the promise that keeps the load open. The service can
    // react only afterwards, hence the wait.
    fixture.destroy();
    await fixture.whenStable();
    expect(isComing()).toBe(false);
  });

  test('publishes an event when the user presses its back button', async () => {
    let closed = 0;
    TestBed.inject(EventsService).subscribe('iframe_back_button_click', () => closed++);
    await open('https://help.example/a');
    expect(isComing()).toBe(true);
    fixture.nativeElement.querySelector('button').click();
    await fixture.whenStable();
    expect([closed, isComing()]).toEqual([1, false]);
  });

  test.each(['javascript:alert(1)', 'data:text/html,x', '', 'file:///etc/hosts'])('never opens "%s"', async (url) => {
    await open(url);
    expect([frame(), isComing()]).toEqual([null, false]);
  });
});
