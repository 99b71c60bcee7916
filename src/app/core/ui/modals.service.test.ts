import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { ModalsService } from './modals.service';

test('a question closes with its page, not with one that was left before it', async () => {
  const events = TestBed.inject(DataEventsService);
  const modals = TestBed.inject(ModalsService);
  let end: (detail: object) => void = () => undefined;
  const modal = { dismiss: vi.fn(() => end({})), onDidDismiss: () => new Promise((resolve) => (end = resolve)) };
  const open = vi.spyOn(modals, 'open').mockResolvedValue(modal as unknown as HTMLIonModalElement);

  events.setDataEvent('close_popup', true);
  const answer = modals.ask({ component: 'p' });
  await open.mock.results[0].value;
  await Promise.resolve();
  expect(modal.dismiss).not.toHaveBeenCalled();
  events.setDataEvent('close_popup', true);
  expect(await answer).toBeUndefined();
});
