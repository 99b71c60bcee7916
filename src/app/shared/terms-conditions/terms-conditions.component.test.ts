/*
 * Renders the modal with markup that contains scripts, checks what is left of it, and then presses
 * the button against a fake `ModalController`.
 */
import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { expect, test, vi } from 'vitest';
import { TermsConditionsComponent } from './terms-conditions.component';

test('keeps the formatting of the terms but no scripts, and closes at a press of the button', async () => {
  const dismiss = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { dismiss } }] });
  const fixture = TestBed.createComponent(TermsConditionsComponent);
  fixture.componentRef.setInput('terms', '<b>Uno</b><img src="x" onerror="alert(1)"><script>alert(2)</script>');
  // The markup reaches the page during change detection, so wait for that before reading
  // `innerHTML`.
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('.terms').innerHTML).toBe('<b>Uno</b><img src="x">');

  fixture.nativeElement.querySelector('ion-button').click();
  expect(dismiss).toHaveBeenCalledOnce();
});
