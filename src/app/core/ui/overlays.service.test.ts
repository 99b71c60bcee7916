/*
 * Sends the dismiss event by hand, once while an overlay is still in the document and once after
 * its removal, and checks `aria-hidden` on the outlet.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { OverlaysService } from './overlays.service';

test('makes the page readable for screen readers only after the last of several overlays has closed', () => {
  vi.useFakeTimers();
  // Creating the service is enough, because its constructor registers the listeners.
  TestBed.inject(OverlaysService);
  document.body.innerHTML = '<ion-router-outlet aria-hidden="true"></ion-router-outlet><ion-loading></ion-loading>';
  const [page, overlay] = Array.from(document.body.children);
  const oneCloses = () => {
    document.dispatchEvent(new Event('ionLoadingDidDismiss'));
    // The service looks for open overlays in a timeout, so the timers must run before the
    // attribute is read.
    vi.runAllTimers();
  };

  oneCloses();
  expect(page.hasAttribute('aria-hidden')).toBe(true);
  overlay.remove();
  oneCloses();
  expect(page.hasAttribute('aria-hidden')).toBe(false);
  vi.useRealTimers();
});
