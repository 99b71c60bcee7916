import { Injectable, inject } from '@angular/core';
import { accountNumberOf, accountTypeOf } from '../accounts/account-rules';
import { AccountsService } from '../accounts/accounts.service';
import { type Payment, type TopUp, receiverOf, renewsItself } from '../payment/payment';
import { paymentFlows } from '../payment/payment-facts';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import type { OrderAddressParts } from './order-addresses';

type PayingLine = Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'selectedAccountNumber' | 'thirdPartyNumber'>;

/**
 * Collects the data for the addresses of an order's requests, such as the number of the account that was selected when
 * the payment began.
 */
@Injectable({ providedIn: 'root' })
export class OrderAddressPartsService {
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);

  of(payment: PayingLine, orderId = ''): OrderAddressParts {
    const { selectedAccountNumber, paymentFlowName } = payment;
    const { orderKind } = paymentFlows[paymentFlowName];
    const account = this.payerOf(payment) ?? this.data.selectedAccount();
    return {
      accountType: accountTypeOf(account) ?? 'home',
      kind: orderKind === 'packets' && renewsItself(payment) ? 'autopackets' : orderKind,
      accountNumber: selectedAccountNumber,
      subscriber: this.accounts.getSubscriberId(selectedAccountNumber, account),
      subscriptionType: this.accounts.getSubscriptionType(account),
      target: receiverOf(payment),
      orderId,
    };
  }

  /**
   * Returns the account that was selected when the payment began. It is found by its number, because the user may have
   * selected another since. Undefined if the user no longer has it.
   */
  payerOf({ selectedAccountNumber }: Pick<PayingLine, 'selectedAccountNumber'>): UserAccount | undefined {
    const accounts = [this.data.selectedAccount(), ...(this.data.accountList() ?? [])];
    return accounts.find((account) => account && accountNumberOf(account) === selectedAccountNumber);
  }
}
