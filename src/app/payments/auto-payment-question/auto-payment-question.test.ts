/*
 * Runs the rule that decides whether the question may be shown and then, for the questions that
 * pass, renders the dialog and declines it. The rows vary which buttons the back end offers and
 * which labels it leaves empty.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { expect, test, vi } from 'vitest';
import type { EnrollmentQuestion } from '@core/records/orders';
import { AutoPaymentQuestionComponent } from './auto-payment-question.component';
import { canAsk } from './auto-payment-question.service';

const yes = { show: true, label: 'Activar' };

test.each<[EnrollmentQuestion, boolean]>([
  [{ show: true, actions: { enableEnrollment: yes, cancel: { show: true, label: 'Ahora no' } } }, true],
  [{ show: true, actions: { enableEnrollment: { show: true, label: null } } }, true],
  [{ show: true, actions: { enableEnrollment: yes, cancel: { show: false } } }, true],
  [{ show: true, actions: { cancel: yes } }, false],
  [{ show: true, actions: null }, false],
])('shows the question %o, always with a button to decline: %s', async (question, isAsked) => {
  expect(canAsk(question)).toBe(isAsked);
  // A question that may not be shown ends here, so the dialog is rendered only for the first three
  // rows.
  if (!isAsked) return;
  const dismiss = vi.fn(async () => true);
  // The fake returns a promise because `close` chains `catch` to the result of `dismiss`.
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { dismiss } }] });
  const fixture = TestBed.createComponent(AutoPaymentQuestionComponent);
  fixture.componentRef.setInput('question', question);
  await fixture.whenStable();
  const buttons = [...(fixture.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('ion-button')];
  expect(buttons.filter((button) => button.textContent?.trim())).toHaveLength(2);
  buttons[0].click();
  expect(dismiss).toHaveBeenCalledExactlyOnceWith(false);
});
