import { Injectable, inject } from '@angular/core';
import type { FlowWith, PaymentStep } from '../names/payment-steps';
import { HandOver, NavigatorService, type HandOverData } from '../ui/navigator.service';
import { PaymentRoutesService } from './payment-routes.service';

/** Data for one step of a payment. It names its step, so that no step can receive the data of another. */
export class StepHandOver<Step extends PaymentStep, T extends object> extends HandOver<T> {
  constructor(readonly step: Step) {
    super();
  }
}
export type StepHandOverData<Step extends PaymentStep = PaymentStep> = HandOverData<StepHandOver<Step, never>>;

/**
 * Opens the next step of a payment.
 *
 *     this.steps.open('compras', verificationHandOver.of({ by: 'card', payment, method, order, card }));
 */
@Injectable({ providedIn: 'root' })
export class PaymentStepsService {
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);

  /** Opens a step of a payment flow. `start` is the page where the payment begins, if that isn't the open one. */
  open<Step extends PaymentStep>(
    flow: FlowWith<Step>,
    handOver: StepHandOverData<Step>,
    start?: string,
  ): Promise<boolean> {
    return this.navigator.forward(this.routes.getPaymentRoute(flow, handOver.kind.step, start), handOver);
  }
}
