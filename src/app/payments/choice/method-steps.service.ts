import { Injectable, Injector, type Type, inject } from '@angular/core';
import { UnusableAnswer } from '@core/api/verdict';
import { type MethodGroup, factsOfMethod } from '@core/payment/payment-facts';
import { isPurchase } from '@core/payment/payment';
import { paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { ReadingService } from '@core/ui/reading.service';
import { AsyncSteps } from './methods/async-steps.service';
import { CardSteps } from './methods/card-steps.service';
import { FreePacketSteps } from './methods/free-packet-steps.service';
import { LineSteps } from './methods/line-steps.service';
import { LoanSteps } from './methods/loan-steps.service';
import type { MethodChoice, MethodSteps, NextStep } from './methods/method-steps';
import { PaypalSteps } from './methods/paypal-steps.service';
import { QrSteps } from './methods/qr-steps.service';
import { WalletSteps } from './methods/wallet-steps.service';

const steps: Record<MethodGroup, Type<MethodSteps>> = {
  card: CardSteps,
  balance: LineSteps,
  bill: LineSteps,
  account: AsyncSteps,
  bank: AsyncSteps,
  free: FreePacketSteps,
  loan: LoanSteps,
  paypal: PaypalSteps,
  wallet: WalletSteps,
  qr: QrSteps,
};
/**
 * Method groups that pay without an order. Customers never return to such a payment by a deep link, so the chosen
 * method isn't stored.
 */
const atOnce: readonly MethodGroup[] = ['balance', 'bill', 'free', 'loan'];

/**
 * Method groups in which choosing the payment method may also confirm the order. The overlay covers the page while this
 * happens. In all other groups, the choice only opens the next page.
 */
const mayConfirm: readonly MethodGroup[] = ['account', 'bank'];

/** Finds the next step after the choice of a payment method. */
@Injectable({ providedIn: 'root' })
export class MethodStepsService {
  private readonly injector = inject(Injector);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, details, option } = choice;
    const { group: name } = factsOfMethod(option.paymentMethodName);
    if (!atOnce.includes(name)) paymentTypeForDeeplink.set(option.paymentMethodName);
    else if (!isPurchase(payment) || !details) {
      throw new UnusableAnswer('Only purchases are paid at once');
    }
    const group = this.injector.get(steps[name]);
    const prepared = group.prepare ? await group.prepare(choice) : choice;
    const next = () => prepared && group.nextStep(prepared);
    return mayConfirm.includes(name) ? this.loading.during('choose-payment-1', next) : this.reading.during(next);
  }
}
