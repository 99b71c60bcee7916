import { Injectable, inject } from '@angular/core';
import { getSelectedAccountType, isHomeAccountCheck, isSameAccount } from '../accounts/account-rules';
import { AccountSwitchService } from '../linked-accounts/account-switch.service';
import { ComponentName } from '../names/components';
import type { PaymentMethodCode } from '../names/payments';
import { progressHandOver } from '../payment-flow/hand-overs';
import type { PaidSubject } from '../payment/payment';
import { factsOfMethod } from '../payment/payment-facts';
import { pendingPayment } from '../payment/pending-payments';
import { PaymentRoutesService } from '../payment-flow/payment-routes.service';
import { PaymentStepsService } from '../payment-flow/payment-steps.service';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { asyncWompiApiData, previousSubscriptionWompiAccounts } from '../storage/stored-keys';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import type { PaymentReturn } from './payment-returns';

const flows = { packets: 'compras', topups: 'recargas', invoices: 'factura' } as const;

/** Opens the page that follows a payment, for a customer whom an outside page has sent back. */
@Injectable({ providedIn: 'root' })
export class PaymentReturnService {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly data = inject(DataService);
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly tabs = inject(TabsService);

  /** False when none of the accounts has paid: nobody else is told of it. Nothing when the session ended meanwhile. */
  async open(returned: PaymentReturn, accounts: readonly UserAccount[]): Promise<boolean | undefined> {
    const selected = this.data.selectedAccount();
    const account = accounts.find((account) => {
      if (returned.accountNumber) return isPayer(account, returned);
      // That of a subscription isn't named, and forgotten when its page took the app's place: any with bills has the list.
      return selected ? isSameAccount(account, selected) : hasBills(account);
    });
    if (!account) return false;
    // The list of what pays later bills forgets it when the account opens, beneath what the user sees.
    const accountsBefore = previousSubscriptionWompiAccounts.get();
    if ((await this.accountSwitch.open(account)) === undefined) return undefined;
    const { kind, accountNumber: selectedAccountNumber, purchaseOrderId, method, norvoMoneyCode } = returned;
    if (method && factsOfMethod(method).subscribes === 'only') return this.openSubscription(method, accountsBefore);
    const paymentFlowName = flows[kind];
    const start = this.routes.startRouteOf(paymentFlowName);
    // Who comes back in another browser has no record there.
    const fallback = kind === 'invoices' ? undefined : unknownSubject;
    const { actions, thirdPartyNumber, payerAccount, subject = fallback } = pendingPayment(purchaseOrderId) ?? {};
    const payment = { paymentFlowName, selectedAccountNumber, subject };
    if (actions && method) {
      const accepted = { payment: { ...payment, thirdPartyNumber }, method, purchaseOrderId, actions };
      return this.steps.open(paymentFlowName, progressHandOver.of(accepted), start);
    }
    const followed = { payment, method, purchaseOrderId, payerAccount, norvoMoneyCode, isRequestFromDeeplink: true };
    return this.steps.open(paymentFlowName, progressHandOver.of(followed), start);
  }

  /** A new account for later bills: what is left to do was kept, and is told once. */
  private openSubscription(method: PaymentMethodCode, accountsBefore?: string): Promise<boolean> {
    const actions = asyncWompiApiData.get();
    asyncWompiApiData.remove();
    const start = this.routes.startRouteOf('factura');
    if (actions) {
      return this.steps.open('factura', progressHandOver.of({ method, actions, accountsBefore }), start);
    }
    const subscriptions = this.tabs.getPathForComponentNamePage(ComponentName.ManageSubscriptionComp);
    return this.navigator.forward(subscriptions || start);
  }
}

/** A purchase may be for any line: nothing is said of it, while a bill is the payer's own. */
const unknownSubject: PaidSubject = {};

const hasBills = (account: UserAccount): boolean =>
  !account.maintenanceMode && getSelectedAccountType(account) !== 'prepaid';

function isPayer(account: UserAccount, { accountType, accountNumber }: PaymentReturn): boolean {
  if (account.maintenanceMode) return false;
  const isHome = accountType === 'home';
  if (isHome !== isHomeAccountCheck(account)) return false;
  return [isHome ? account.billingAccountId : account.msisdn, account.displayId].includes(accountNumber);
}
