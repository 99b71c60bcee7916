/*
 * Simulates the browser's visible area and a page 768 pixels high, then checks the space that the
 * component keeps free for the keyboard.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { SETTINGS } from '@core/settings';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PaymentStepComponent } from './payment-step.component';

// The second case gives 768 - 468 - 0 = 300, and the third 768 - 468 - 300 = 0. In the last, a
// scale above 1 gives 0 in place of 384.
test.each([
  ['no keyboard', { height: 768 }, '0px'],
  ['a keyboard that covers the page', { height: 468 }, '300px'],
  ['a keyboard for which the browser has moved the page up', { height: 468, offsetTop: 300 }, '0px'],
  ['an enlarged page and no keyboard', { height: 384, scale: 2 }, '0px'],
])('a payment step reserves the right height below the page for %s', (_, seen, height) => {
  const viewport = Object.assign(new EventTarget(), { offsetTop: 0, scale: 1 }, seen);
  vi.stubGlobal('visualViewport', viewport);
  const page = vi.spyOn(document.documentElement, 'clientHeight', 'get').mockReturnValue(768);
  onTestFinished(() => page.mockRestore());
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: SETTINGS, useValue: { countryCode: 'PA' } }],
  });
  const fixture = TestBed.createComponent(PaymentStepComponent);
  // The height is computed only on an event, and stays 0 until then.
  viewport.dispatchEvent(new Event('resize'));
  fixture.detectChanges();
  expect(fixture.nativeElement.querySelector('.under-keyboard').style.height).toBe(height);
});
