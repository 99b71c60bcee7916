import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PageFocus } from './page-focus.service';

test('after the overlay, the first field of a modal gets the focus, unless the user is in another field', async () => {
  document.body.innerHTML =
    '<ion-modal><div class="ion-page"><input id="code"><input id="pin"><button>Pagar</button></div></ion-modal>';
  const [page, pin, button] = ['.ion-page', '#pin', 'button'].map((one) => document.querySelector<HTMLElement>(one));
  const endWait = async () => {
    document.dispatchEvent(new Event('ionLoadingDidDismiss'));
    TestBed.inject(ApplicationRef).tick();
    await TestBed.inject(ApplicationRef).whenStable();
    return document.activeElement?.id;
  };
  // Record the listeners of the service, so that the test can remove them: all tests of this file share the document.
  const listens = vi.spyOn(document, 'addEventListener');
  TestBed.inject(PageFocus).begin();
  const listeners = [...listens.mock.calls];
  onTestFinished(() => {
    for (const listener of listeners) document.removeEventListener(...listener);
    document.body.innerHTML = '';
  });
  // The modal tells late that it has opened: a quick user is in the second field by then.
  pin?.focus();
  page?.dispatchEvent(new Event('ionViewDidEnter'));
  expect(document.activeElement?.id).toBe('pin');
  pin?.blur();
  page?.dispatchEvent(new Event('ionViewDidEnter'));
  expect(document.activeElement?.id).toBe('code');
  (document.activeElement as HTMLInputElement).value = '123456';
  pin?.focus();
  expect(await endWait()).toBe('pin');
  button?.focus();
  expect(await endWait()).toBe('code');
});
