/*
 * Runs `handedOver` inside a real router with two small pages, a start page and a step. The step
 * is first opened with a value, then by its address alone, which must lead back to the start page.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { HandOver, NavigatorService } from '@core/ui/navigator.service';
import { expect, test } from 'vitest';
import { handedOver } from './handed-over';

const amountHandOver = new HandOver<{ amount: number }>();

@Component({ template: '{{ order?.amount }}' })
class StepPage {
  /**
   * Has to be a field initializer or run in the constructor, because `handedOver` calls `inject`.
   */
  readonly order = handedOver(amountHandOver);
}
@Component({ template: 'tab' })
class TabPage {}

test('a step shows what it was handed; without that, the payment ends where it began', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'compras', component: TabPage },
        { path: 'compras/paquete-verificar', component: StepPage },
      ]),
      { provide: PaymentRoutesService, useValue: { getStartRoute: () => '/compras' } },
    ],
  });
  const navigator = TestBed.inject(NavigatorService);
  const harness = await RouterTestingHarness.create('/compras');
  await navigator.forward('/compras/paquete-verificar', amountHandOver.of({ amount: 5 }));
  await harness.fixture.whenStable();
  expect(harness.routeNativeElement?.textContent).toBe('5');

  await harness.navigateByUrl('/compras');
  // The step navigates away while it is being opened, so the harness may reject this navigation.
  // Only the address reached in the end matters.
  await harness.navigateByUrl('/compras/paquete-verificar').catch(() => undefined);
  await harness.fixture.whenStable();
  expect(TestBed.inject(Router).url).toBe('/compras');
});
