import { Injectable, inject } from '@angular/core';
import type { PaymentStep, SteppedFlow } from '../names/payment-steps';
import { HandOver, NavigatorService, type Parcel } from '../ui/navigator.service';
import { PaymentRoutesService } from './payment-routes.service';

/** What a step of a payment is handed. It knows its step, so that none opens with what is meant for another. */
export class StepHandOver<T extends object> extends HandOver<T> {
  constructor(readonly step: PaymentStep) {
    super();
  }
}
export type StepParcel = Parcel<StepHandOver<never>>;

/**
 * The way from one step of a payment to the next.
 *
 *     this.steps.open('compras', verificationHandOver.of({ by: 'card', payment, method, order, card }));
 */
@Injectable({ providedIn: 'root' })
export class PaymentStepsService {
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);

  open(flow: SteppedFlow, parcel: StepParcel): Promise<boolean> {
    return this.navigator.forward(this.routes.getPaymentRoute(flow, parcel.kind.step), parcel);
  }
}
