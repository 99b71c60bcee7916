/*
 * Runs the first guard of each payment route directly, before and after a payment is sent, and
 * compares where the steps lead. `opened` reads the guards anew on each call, so the difference
 * comes from `PayOnceService.run` alone.
 */
import { TestBed } from '@angular/core/testing';
import type { ActivatedRouteSnapshot, CanActivateFn, RouterStateSnapshot } from '@angular/router';
import { NavigatorService } from '@core/ui/navigator.service';
import { expect, test } from 'vitest';
import { PayOnceService } from './order/pay-once.service';
import { PaymentRoutes } from './payments.routes';

test('redirects all steps of a sent payment to its start, except the progress page and the summary', async () => {
  // The guards receive the same object that `run` is given below.
  const payment = {};
  TestBed.configureTestingModule({
    providers: [{ provide: NavigatorService, useValue: { received: () => ({ payment }) } }],
  });
  const opened = () =>
    PaymentRoutes.flatMap(({ path = '', canActivate = [] }) => {
      const guard = canActivate[0] as CanActivateFn | undefined;
      const state = { url: `/movil/compras/${path}` } as RouterStateSnapshot;
      // True keeps the path, and a redirect becomes its address. A `recarga-` route without a
      // guard would give `undefined` and fail the last check.
      const end = TestBed.runInInjectionContext(() => guard?.({} as ActivatedRouteSnapshot, state));
      return path.startsWith('recarga-') ? [end === true ? path : String(end)] : [];
    });
  expect(opened()).not.toContain('/movil/compras');
  await TestBed.inject(PayOnceService).run(payment, async () => 'paid');
  expect(opened().filter((page) => page !== '/movil/compras')).toEqual([
    'recarga-transaccion-proceso',
    'recarga-confirmacion',
  ]);
});
