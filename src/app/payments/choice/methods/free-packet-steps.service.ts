import { Injectable, inject } from '@angular/core';
import { isPurchase } from '@core/payment/payment';
import { DirectPurchaseService } from '../../order/direct-purchase.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** Next step for free packages. They need no check, so a tap on the method orders the package at once. */
@Injectable({ providedIn: 'root' })
export class FreePacketSteps implements MethodSteps {
  private readonly purchases = inject(DirectPurchaseService);

  async nextStep({ payment, option, details, isPreselected }: MethodChoice): Promise<NextStep | undefined> {
    if (!isPurchase(payment) || !details || isPreselected) return undefined;
    const method = option.paymentMethodName;
    return {
      paid: { payment, method, option, data: details.data },
      work: () => this.purchases.buy({ by: 'line', payment, method, option, details }),
    };
  }
}
