import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { CountryService } from '../accounts/country.service';
import { moneyOf } from '../format/money';
import { getFormattedValue } from '../format/values';
import { type FollowedPayment, type PaidSubject, type Payment, isPurchase } from '../payment/payment';
import { costOf } from './price';

/**
 * Describes in words what is paid, for whom and how much. The description uses the same record as the payment request,
 * so that it names exactly what is charged.
 */
@Injectable({ providedIn: 'root' })
export class PaidSubjectService {
  private readonly country = inject(CountryService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly translate = inject(TranslateService);

  of(payment: Payment | FollowedPayment): PaidSubject {
    const product = this.productOf(payment) || undefined;
    if ('subject' in payment && payment.subject) {
      const { subject, cost, formerCost } = payment;
      // Use the payment's own price if it has one, because the price may have changed after the description in
      // `subject` was stored.
      return { product, ...subject, ...(cost && { cost, formerCost }) };
    }
    const own = this.country.getClippedAccountNum(payment.selectedAccountNumber);
    const other = this.country.getClippedAccountNum(otherLineOf(payment));
    return {
      product,
      receiver: billsOf(payment) || other || own,
      buyer: other && own,
      // An enrolment in automatic payments has no price, because the amounts of later bills aren't known yet.
      cost: payment.paymentFlowName === 'autopayment' ? undefined : costOf(payment, undefined, this.money),
      formerCost: payment.formerCost,
    };
  }

  private productOf(payment: Payment | FollowedPayment): string {
    switch (payment.paymentFlowName) {
      case 'factura':
        return payment.invoices ? 'Pago de varias facturas' : this.translate.instant('BILLPAY.PRODUCT_DETAILS_VALUE');
      case 'autopayment':
        return this.translate.instant('BILLPAY.PRODUCT_DETAILS_AUTOPAY_VALUE');
      case 'recargas':
        return 'Recarga';
      case 'saldoTransfer':
        return 'Transferencia de saldo';
      default:
        return String(
          getFormattedValue(payment.packageInfo, 'offerName') || getFormattedValue(payment.packageInfo, 'name'),
        );
    }
  }
}

function otherLineOf(payment: Payment | FollowedPayment): string | undefined {
  if (payment.paymentFlowName === 'saldoTransfer') return payment.targetMsisdn;
  return isPurchase(payment) ? payment.thirdPartyNumber : undefined;
}

function billsOf(payment: Payment | FollowedPayment): string | undefined {
  const { home = [], mobile = [] } = (payment.paymentFlowName === 'factura' && payment.invoices) || {};
  return [...home, ...mobile].join(', ');
}
