import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, onTestFinished, test, vi } from 'vitest';
import { PageFocus } from './page-focus.service';

/** Starts the service on a document with this content. */
function setUp(content: string): void {
  document.body.innerHTML = content;
  // Record the listeners of the service, so that the test can remove them: all tests of this file share the document.
  const listens = vi.spyOn(document, 'addEventListener');
  TestBed.inject(PageFocus).begin();
  const listeners = [...listens.mock.calls];
  onTestFinished(() => {
    for (const listener of listeners) document.removeEventListener(...listener);
    document.body.innerHTML = '';
  });
}

/** Sends an event of the framework. Returns the id of the element that has the focus afterwards. */
async function focusAfter(event: string, target: EventTarget | null = document): Promise<string | undefined> {
  target?.dispatchEvent(new Event(event));
  TestBed.inject(ApplicationRef).tick();
  await TestBed.inject(ApplicationRef).whenStable();
  return document.activeElement?.id;
}

test('after the overlay, the first field of a modal gets the focus, unless the user is in another field', async () => {
  setUp('<ion-modal><div class="ion-page"><input id="code"><input id="pin"><button>Pagar</button></div></ion-modal>');
  const [page, pin, button] = ['.ion-page', '#pin', 'button'].map((one) => document.querySelector<HTMLElement>(one));
  const endWait = () => focusAfter('ionLoadingDidDismiss');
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

test('the only field of a page gets the focus, but not after a refusal, whose message would disappear', async () => {
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList);
  setUp('<div class="ion-page"><h1 id="title">Otro número</h1><input id="phoneNo"></div>');
  const field = document.querySelector('input');
  expect(await focusAfter('ionViewDidEnter', document.querySelector('.ion-page'))).toBe('phoneNo');
  field?.blur();
  field?.setAttribute('aria-invalid', 'true');
  expect(await focusAfter('ionLoadingDidDismiss')).toBe('title');
});

test('an open alert gets the focus back from the overlay, and the page beneath it doesn’t', async () => {
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([{}] as unknown as DOMRectList);
  setUp('<div class="ion-page"><h1 id="title">Contraseña</h1></div>');
  const page = document.querySelector('.ion-page');
  expect(await focusAfter('ionViewDidEnter', page)).toBe('title');
  page?.setAttribute('aria-hidden', 'true');
  document.body.insertAdjacentHTML(
    'beforeend',
    '<ion-alert><div class="ion-overlay-wrapper" id="notice" tabindex="0"></div></ion-alert>',
  );
  document.getElementById('title')?.blur();
  expect(await focusAfter('ionLoadingDidDismiss')).toBe('notice');
});
