import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { type Payment, type TopUp, receiverOf, renewsItself } from '../payment/payment';
import { paymentFlows } from '../payment/payment-facts';
import type { OrderPlace } from './order-addresses';

type PayingLine = Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'selectedAccountNumber' | 'thirdPartyNumber'>;

/** Where the order of a payment stands: what its addresses need to know of payment and account. */
@Injectable({ providedIn: 'root' })
export class OrderPlacesService {
  private readonly accounts = inject(AccountsService);

  of(payment: PayingLine, orderId = ''): OrderPlace {
    const { selectedAccountNumber, paymentFlowName } = payment;
    const { orderKind } = paymentFlows[paymentFlowName];
    return {
      accountType: this.accounts.selectedAccountType() ?? 'home',
      kind: orderKind === 'packets' && renewsItself(payment) ? 'autopackets' : orderKind,
      accountNumber: selectedAccountNumber,
      subscriber: this.accounts.getSubscriberId(selectedAccountNumber),
      subscriptionType: this.accounts.getSubscriptionType(),
      target: receiverOf(payment),
      orderId,
    };
  }
}
