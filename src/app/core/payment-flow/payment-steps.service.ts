import { Injectable, inject } from '@angular/core';
import { moneyOf } from '../format/money';
import type { PaymentStep, StepOf, SteppedFlow } from '../names/payment-steps';
import type { FollowedPayment, Payment } from '../payment/payment';
import { SETTINGS } from '../settings';
import { HandOver, NavigatorService, Parcel } from '../ui/navigator.service';
import { newestPayment } from './newest-payment';
import { PaymentRoutesService } from './payment-routes.service';

/** What a step of a payment is handed. It knows its step, so that none opens with what is meant for another. */
export class StepHandOver<Step extends PaymentStep, T extends object> extends HandOver<T> {
  constructor(readonly step: Step) {
    super();
  }
}
export type StepParcel<Step extends PaymentStep = PaymentStep> = Parcel<StepHandOver<Step, never>>;

interface OrderedStep {
  payment?: Payment | FollowedPayment;
  /** What orders answer, by the names that the steps have for it. */
  order?: { data?: object | null };
  nequiForm?: { data?: object | null };
}

/**
 * The way from one step of a payment to the next. Each is handed the payment as its order has told it, which may be for
 * another amount than was asked for.
 *
 *     this.steps.open('compras', verificationHandOver.of({ by: 'card', payment, method, order, card }));
 */
@Injectable({ providedIn: 'root' })
export class PaymentStepsService {
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];

  /** `start` is for who comes from elsewhere. */
  open<Flow extends SteppedFlow>(flow: Flow, parcel: StepParcel<StepOf<Flow>>, start?: string): Promise<boolean> {
    return this.navigator.forward(this.routes.getPaymentRoute(flow, parcel.kind.step, start), this.upToDate(parcel));
  }

  private upToDate(parcel: StepParcel): StepParcel {
    const { payment, order, nequiForm }: OrderedStep = parcel.value;
    const newest = payment && newestPayment(payment, (order ?? nequiForm)?.data, this.money);
    return newest === payment ? parcel : new Parcel(parcel.kind, { ...parcel.value, payment: newest });
  }
}
