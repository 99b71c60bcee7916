import { afterNextRender, inject } from '@angular/core';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { type HandOver, NavigatorService } from '@core/ui/navigator.service';

/**
 * What the step before handed to the page that is being made. Without it (a reload, an address typed by hand) the
 * payment can't go on: the page gives way to where the payment began.
 */
export function handedOver<T extends object>(kind: HandOver<T>): T | undefined {
  const navigator = inject(NavigatorService);
  const routes = inject(PaymentRoutesService);
  const value = navigator.received(kind);
  if (!value) afterNextRender(() => void navigator.backTo(routes.getStartRoute(), undefined, { replaceUrl: true }));
  return value;
}
