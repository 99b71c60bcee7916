/*
 * Creates an order for PayPal and hands it to the check in the form that `openOrderOf` gives it
 * for the country.
 */
import { Injectable, inject } from '@angular/core';
import { verificationHandOver } from '@core/payment-flow/hand-overs';
import { openOrderOf } from '@core/payment-flow/open-order';
import { SETTINGS } from '@core/settings';
import { AsyncOrdersService } from '../../order/async-orders.service';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** Next step for PayPal: the check, which lists the data of the order. PayPal's page opens after it. */
@Injectable({ providedIn: 'root' })
export class PaypalSteps implements MethodSteps {
  private readonly country = inject(SETTINGS).countryCode;
  private readonly orders = inject(AsyncOrdersService);
  private readonly reports = inject(ChoiceReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option } = choice;
    // Comes before the report and the order, so an enrolment in automatic payment leaves neither
    // behind.
    if (payment.paymentFlowName === 'autopayment') throw new Error('Only cards pay bills automatically');
    const { paymentMethodName: method } = option;
    // Reported before the order is requested, so the choice counts even if the order fails.
    this.reports.orderedSelected(choice);
    const ordered = await this.orders.create(payment, option);
    if (!ordered) return undefined;
    const order = openOrderOf(ordered.order, this.country);
    // Takes the payment that came back with the order, not the one from the choice, because an
    // order can change it.
    return { handOver: verificationHandOver.of({ by: 'paypal', payment: ordered.payment, method, order }) };
  }
}
