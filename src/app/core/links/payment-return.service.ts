import { Injectable, inject } from '@angular/core';
import { isHomeAccountCheck } from '../accounts/account-rules';
import { AccountSwitchService } from '../accounts/account-switch.service';
import { transactionProgressHandOver } from '../purchases/hand-overs';
import { PaymentRoutesService } from '../purchases/payment-routes.service';
import type { UserAccount } from '../records/account';
import { NavigatorService } from '../ui/navigator.service';
import type { PaymentReturn } from './payment-returns';

const flows = { packets: 'compras', topups: 'recargas', invoices: 'factura' } as const;

/** Opens the page that follows a payment, for a customer whom an outside page has sent back. */
@Injectable({ providedIn: 'root' })
export class PaymentReturnService {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);

  /** False when none of the accounts has paid: nobody else is told of it. */
  async open(payment: PaymentReturn, accounts: readonly UserAccount[]): Promise<boolean> {
    const account = accounts.find((account) => isPayer(account, payment));
    if (!account) return false;
    await this.accountSwitch.open(account);
    const { kind, accountNumber: selectedAccountNumber, purchaseOrderId, method, norvoMoneyCode } = payment;
    const paymentFlowName = flows[kind];
    this.routes.enter(paymentFlowName);
    return this.navigator.forward(
      this.routes.getPaymentRoute(paymentFlowName, 'transactionprocess'),
      transactionProgressHandOver.of({
        payment: { paymentFlowName, selectedAccountNumber },
        method,
        purchaseOrderId,
        norvoMoneyCode,
        isRequestFromDeeplink: true,
      }),
    );
  }
}

function isPayer(account: UserAccount, { accountType, accountNumber }: PaymentReturn): boolean {
  if (account.maintenanceMode) return false;
  const isHome = accountType === 'home';
  if (isHome !== isHomeAccountCheck(account)) return false;
  // That of a subscription isn't named.
  return (
    !accountNumber || [isHome ? account.billingAccountId : account.msisdn, account.displayId].includes(accountNumber)
  );
}
