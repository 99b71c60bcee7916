/*
 * Opens a component in a modal with the providers of `provideIonic`, and follows one text on its
 * way in through `componentProps` and back out as the data of the dismissal.
 */
import { Component, inject, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { ModalController } from '@ionic/angular/modal-controller';
import { expect, test } from 'vitest';
import { ModalsService } from '@core/ui/modals.service';
import { provideIonic } from './ionic';

@Component({ selector: 'kelda-question', template: `<button (click)="modals.dismiss(text())">{{ text() }}</button>` })
class QuestionComponent {
  /**
   * Needs `useSetInputAPI`: a plain assignment would replace the signal with a string, and the
   * template's call `text()` would fail.
   */
  readonly text = input('');
  readonly modals = inject(ModalController);
}

test('a component in a modal gets its inputs and can close the modal', async () => {
  TestBed.configureTestingModule({ providers: [provideIonic(), provideRouter([])] });
  const modal = await TestBed.inject(ModalsService).open({
    component: QuestionComponent,
    componentProps: { text: 'Sigue' },
    animated: false,
  });
  const button = modal.querySelector('button');
  expect(button?.textContent).toBe('Sigue');
  button?.click();
  expect((await modal.onDidDismiss()).data).toBe('Sigue');
});
