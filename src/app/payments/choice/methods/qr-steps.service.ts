/*
 * Creates an order for a QR code and opens either the code or the check, depending on the kind of
 * payment.
 */
import { Injectable, inject } from '@angular/core';
import { verificationHandOver } from '@core/payment-flow/hand-overs';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import { qrStep } from '../../qr/qr-step';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

/** Next step for QR codes. The code for a bill is shown at once, all others after the check. */
@Injectable({ providedIn: 'root' })
export class QrSteps implements MethodSteps {
  private readonly orders = inject(PurchaseOrdersService);
  private readonly reports = inject(ChoiceReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option, details } = choice;
    if (payment.paymentFlowName === 'autopayment') throw new Error('Only cards pay bills automatically');
    const { paymentMethodName: method } = option;
    const ordered = await this.orders.handlePurchaseOrder(payment, method, details);
    if (!ordered) return undefined;
    // Reported only once there is an order, so a failed or abandoned one leaves no report.
    this.reports.orderedSelected(choice);
    const { order, payment: asOrdered } = ordered;
    // The flow of the chosen payment picks the step, but both steps receive the payment as
    // ordered. A `factura` goes to `qrStep`, while a top-up goes to the check with its order.
    return payment.paymentFlowName === 'factura'
      ? qrStep({ payment: asOrdered, method, order })
      : { handOver: verificationHandOver.of({ by: 'qr', payment: asOrdered, method, order }) };
  }
}
