import { Injectable, inject } from '@angular/core';
import { UnusableAnswer } from '@core/api/verdict';
import { accountStepHandOver, bankFormHandOver, progressHandOver } from '@core/payment-flow/hand-overs';
import type { PaymentWithOrder } from '@core/payment-flow/newest-payment';
import { orderIdOf } from '@core/payment-flow/open-order';
import type { OfferedMethod, OrderedPayment } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { AsyncOrderAnswer } from '@core/records/orders';
import { AsyncOrdersService } from '../../order/async-orders.service';
import { OrderReportsService } from '../../order/order-reports.service';
import { outsidePageOf } from '../../order/outside-page';
import { ChoiceReportsService } from '../choice-reports.service';
import type { MethodChoice, MethodSteps, NextStep } from './method-steps';

type AsyncOrder = PaymentWithOrder<OrderedPayment, AsyncOrderAnswer>;

/**
 * Next step for payments through a bank, or from an account at an outside wallet such as Nequi. The order decides which
 * step it is.
 */
@Injectable({ providedIn: 'root' })
export class AsyncSteps implements MethodSteps {
  private readonly choiceReports = inject(ChoiceReportsService);
  private readonly orders = inject(AsyncOrdersService);
  private readonly reports = inject(OrderReportsService);

  async nextStep(choice: MethodChoice): Promise<NextStep | undefined> {
    const { payment, option } = choice;
    if (payment.paymentFlowName === 'autopayment') throw new Error('Only cards pay bills automatically');
    this.choiceReports.orderedSelected(choice);
    const ordered = await this.orders.create(payment, option);
    if (!ordered) return undefined;
    if (hasAccounts(option)) return accountStep(ordered, option);
    const { order } = ordered;
    // An order without a form would be confirmed now. Stop if a deep link has chosen the method, because the customer
    // has to tap before an order is confirmed.
    if (choice.isPreselected && !order.config?.forms?.showForm) return undefined;

    const link = order.config?.params?.fingerPrint?.link;
    const { fingerprint } = factsOfMethod(option.paymentMethodName);
    const next = order.config?.forms?.showForm ? bankForm(choice, ordered) : await this.confirm(choice, ordered);
    return next && { ...next, fingerprint: (fingerprint && link) || undefined };
  }

  /** Confirms an order without a form, because the bank already knows the payer. */
  private async confirm(choice: MethodChoice, ordered: AsyncOrder): Promise<NextStep | undefined> {
    const { option, details } = choice;
    const { payment, order } = ordered;
    const method = option.paymentMethodName;
    const asyncForm = order.config?.forms?.asyncForm;
    if (!asyncForm) throw new UnusableAnswer('Nobody to pay');
    const purchaseOrderId = orderIdOf(order);
    this.reports.checkoutStarted({ payment, method, option, data: details?.data });
    const answer = await this.orders.sendPayer(payment, purchaseOrderId, {
      paymentMethod: method,
      customerName: asyncForm.customerName?.value ?? '',
      email: asyncForm.email?.value ?? '',
      phone: asyncForm.phoneNumber?.value ?? '',
      address: asyncForm.address?.value ?? '',
      documentType: asyncForm.documentType?.value ?? '',
      documentNumber: asyncForm.documentNumber?.value ?? '',
      ...this.orders.subjectOf(payment, option),
    });
    if (!answer) return undefined;
    // If the payment needs a one-time code, open the step with the form for the payer's data, which also asks for the
    // code.
    if (factsOfMethod(method).place === 'code') return bankForm(choice, ordered);
    const redirectUrl = outsidePageOf(answer, method);
    return {
      handOver: progressHandOver.of({ payment, method, purchaseOrderId, redirectUrl }),
    };
  }
}

/**
 * True if the next page asks for the paying account. Payments with Nequi have this page only if the customer accepts
 * them in Nequi's app.
 */
function hasAccounts({ paymentMethodName: method, isNative }: OfferedMethod): boolean {
  const { group, confirmedHere } = factsOfMethod(method);
  return group === 'account' && (!confirmedHere || isNative === true);
}

function accountStep({ originalPayment, payment, order: nequiForm }: AsyncOrder, option: OfferedMethod): NextStep {
  const { paymentMethodName: method, label } = option;
  const handOver = accountStepHandOver.of({
    originalPayment,
    payment,
    option,
    method,
    methodLabel: label ?? '',
    nequiForm,
  });
  return { handOver };
}

const bankForm = ({ option, details }: MethodChoice, ordered: AsyncOrder) =>
  ({ handOver: bankFormHandOver.of({ ...ordered, option, details }) }) as const;
