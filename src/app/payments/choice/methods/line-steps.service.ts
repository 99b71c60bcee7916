import { Injectable, inject } from '@angular/core';
import { verificationHandOver } from '@core/purchases/hand-overs';
import { isPurchase } from '@core/purchases/payment';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** From the balance or with the bill: there is no order to make. */
@Injectable({ providedIn: 'root' })
export class LineSteps implements MethodSteps {
  private readonly reports = inject(ChoiceReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details } = choice;
    if (!isPurchase(payment) || !details) return undefined;
    this.reports.directSelected(choice);
    const { paymentMethodName: method, description, confirmation } = option;
    if (method === 'coreBalance' && !description?.validForPurchase) {
      this.reports.lowBalance(choice);
      return { first: 'topUp', text: confirmation?.message?.label ?? '' };
    }
    return {
      step: 'verifyDetail',
      parcel: verificationHandOver.of({ by: 'line', payment, method, details, option }),
    };
  }
}
