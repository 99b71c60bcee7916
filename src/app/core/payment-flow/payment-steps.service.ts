import { Injectable, inject } from '@angular/core';
import type { PaymentStep, StepOf, SteppedFlow } from '../names/payment-steps';
import { HandOver, NavigatorService, type Parcel } from '../ui/navigator.service';
import { PaymentRoutesService } from './payment-routes.service';

/** What a step of a payment is handed. It knows its step, so that none opens with what is meant for another. */
export class StepHandOver<Step extends PaymentStep, T extends object> extends HandOver<T> {
  constructor(readonly step: Step) {
    super();
  }
}
export type StepParcel<Step extends PaymentStep = PaymentStep> = Parcel<StepHandOver<Step, never>>;

/**
 * The way from one step of a payment to the next.
 *
 *     this.steps.open('compras', verificationHandOver.of({ by: 'card', payment, method, order, card }));
 */
@Injectable({ providedIn: 'root' })
export class PaymentStepsService {
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);

  /** `start` is for who comes from elsewhere. */
  open<Flow extends SteppedFlow>(flow: Flow, parcel: StepParcel<StepOf<Flow>>, start?: string): Promise<boolean> {
    return this.navigator.forward(this.routes.getPaymentRoute(flow, parcel.kind.step, start), parcel);
  }
}
