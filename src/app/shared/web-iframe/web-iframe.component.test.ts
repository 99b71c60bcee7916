import { Component, output, input } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { EventsService } from '@core/events/events.service';
import { LoadingService } from '@core/ui/loading.service';
import { OverlaysService } from '@core/ui/overlays.service';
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
const isCovered = () => TestBed.inject(LoadingService).isLoading();
const frame = (): HTMLIFrameElement | null => fixture.nativeElement.querySelector('iframe');

async function open(url: string): Promise<void> {
  fixture.componentRef.setInput('webViewData', { url, title: 'Ayuda' });
  await fixture.whenStable();
}

beforeEach(() => {
  const loading = () => new Promise(() => undefined);
  TestBed.configureTestingModule({ providers: [{ provide: OverlaysService, useValue: { loading } }] });
  TestBed.overrideComponent(WebIframeComponent, {
    remove: { imports: [NavigateWebBackComponent] },
    add: { imports: [BackLink] },
  });
  fixture = TestBed.createComponent(WebIframeComponent);
});

describe('an outside page in a frame', () => {
  test('covers the screen until it has loaded, once for each address', async () => {
    await open('https://help.example/a');
    expect([frame()?.src, isCovered()]).toEqual(['https://help.example/a', true]);
    frame()?.dispatchEvent(new Event('load'));
    await fixture.whenStable();
    expect(isCovered()).toBe(false);

    await open('https://help.example/a');
    expect(isCovered()).toBe(false);
    await open('https://help.example/b');
    expect(isCovered()).toBe(true);
  });

  test('gives the screen back when it is left before it has loaded', async () => {
    await open('https://help.example/a');
    fixture.destroy();
    expect(isCovered()).toBe(false);
  });

  test('tells its host when the user goes back', async () => {
    let closed = 0;
    TestBed.inject(EventsService).subscribe('iframe_back_button_click', () => closed++);
    await open('https://help.example/a');
    expect(isCovered()).toBe(true);
    fixture.nativeElement.querySelector('button').click();
    expect([closed, isCovered()]).toEqual([1, false]);
  });

  test.each(['javascript:alert(1)', 'data:text/html,x', '', 'file:///etc/hosts'])('never frames "%s"', async (url) => {
    await open(url);
    expect([frame(), isCovered()]).toEqual([null, false]);
  });
});
