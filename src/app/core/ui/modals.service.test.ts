/*
 * Checks that a question from `ModalsService.ask` ends without an answer when its page is left,
 * whether it is already open or its component is still loading. `questions` supplies a fake modal,
 * and `leave`, which sends the `close_popup` event to signal that the page was left.
 */
import { TestBed } from '@angular/core/testing';
import { AngularDelegate } from '@ionic/angular/common';
import { ModalController } from '@ionic/angular/modal-controller';
import { expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { ModalsService } from './modals.service';

function questions() {
  TestBed.configureTestingModule({ providers: [{ provide: AngularDelegate, useValue: {} }] });
  let end: (detail: object) => void = () => undefined;
  const onDidDismiss = () => new Promise((resolve) => (end = resolve));
  const modal = { present: vi.fn(), remove: vi.fn(), dismiss: vi.fn(() => end({})), onDidDismiss };
  // Replaced on the prototype, because the service creates the controller in an injector of its
  // own, which the providers above can't override.
  vi.spyOn(ModalController.prototype, 'create').mockResolvedValue(modal as unknown as HTMLIonModalElement);
  const leave = () => TestBed.inject(DataEventsService).setDataEvent('close_popup', true);
  return { modal, leave, modals: TestBed.inject(ModalsService) };
}

test('closes a question when its page is left, but not because of a page left earlier', async () => {
  const { modal, leave, modals } = questions();
  leave();
  const answer = modals.ask({ component: 'p' });
  await vi.waitFor(() => expect(modal.present).toHaveBeenCalled());
  expect(modal.dismiss).not.toHaveBeenCalled();
  leave();
  expect(await answer).toBeUndefined();
});

test('does not show a question whose component arrives after its page was left', async () => {
  const { modal, leave, modals } = questions();
  let arrive: (component: string) => void = () => undefined;
  const answer = modals.ask({ component: new Promise<string>((resolve) => (arrive = resolve)) });
  // `ask` read the page's signal when it was called, before it waited for the component, so
  // leaving now still affects this question.
  leave();
  arrive('p');
  expect(await answer).toBeUndefined();
  expect(modal.present).not.toHaveBeenCalled();
});
