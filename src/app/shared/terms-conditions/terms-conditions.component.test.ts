import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { expect, test, vi } from 'vitest';
import { TermsConditionsComponent } from './terms-conditions.component';

test('the terms keep their formatting and lose what could run; the button closes them', async () => {
  const dismiss = vi.fn();
  TestBed.configureTestingModule({ providers: [{ provide: ModalController, useValue: { dismiss } }] });
  const fixture = TestBed.createComponent(TermsConditionsComponent);
  fixture.componentRef.setInput('terms', '<b>Uno</b><img src="x" onerror="alert(1)"><script>alert(2)</script>');
  await fixture.whenStable();
  expect(fixture.nativeElement.querySelector('.terms').innerHTML).toBe('<b>Uno</b><img src="x">');

  fixture.nativeElement.querySelector('ion-button').click();
  expect(dismiss).toHaveBeenCalledOnce();
});
