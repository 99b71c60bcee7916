import { Injectable, inject } from '@angular/core';
import { isHomeAccountCheck, isSameAccount, planKindOf } from '../accounts/account-rules';
import { AccountSwitchService } from '../linked-accounts/account-switch.service';
import { ComponentName } from '../names/components';
import type { PaymentMethodCode } from '../names/payments';
import { progressHandOver } from '../payment-flow/hand-overs';
import type { PaidSubject } from '../payment/payment';
import { factsOfMethod } from '../payment/payment-facts';
import { pendingPayment } from '../payment/pending/pending-records';
import { PaymentRoutesService } from '../payment-flow/payment-routes.service';
import { PaymentStepsService } from '../payment-flow/payment-steps.service';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { asyncWompiApiData, previousSubscriptionWompiAccounts } from '../storage/stored-keys';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import type { PaymentReturn } from './payment-returns';

const flows = { packets: 'compras', topups: 'recargas', invoices: 'factura' } as const;

/** Opens the page that follows a payment, when an outside page sends the customer back to the app. */
@Injectable({ providedIn: 'root' })
export class PaymentReturnService {
  private readonly accountSwitch = inject(AccountSwitchService);
  private readonly data = inject(DataService);
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly tabs = inject(TabsService);

  /**
   * Opens the page that follows the payment. Returns false if none of the user's accounts made the payment, so that
   * other users learn nothing about it. Returns undefined if the session ended meanwhile.
   */
  async open(returned: PaymentReturn, accounts: readonly UserAccount[]): Promise<boolean | undefined> {
    const selected = this.data.selectedAccount();
    const account = accounts.find((account) => {
      if (returned.accountNumber) return isPayer(account, returned);
      // After adding a bank account for automatic payments, the customer returns by a link that names no account. Use
      // the selected account or, if none is selected any more, any account with bills, because all of them have the
      // list of stored payment methods.
      return selected ? isSameAccount(account, selected) : hasBills(account);
    });
    if (!account) return false;
    // Read how many Wompi accounts the customer had before they visited Wompi's page. This must happen before the app
    // opens the customer's line or home account, because a widget there may delete this count.
    const accountsBefore = previousSubscriptionWompiAccounts.get();
    if ((await this.accountSwitch.open(account)) === undefined) return undefined;
    const { kind, accountNumber: selectedAccountNumber, purchaseOrderId, method, norvoMoneyCode } = returned;
    if (method && factsOfMethod(method).subscribes === 'only') return this.openSubscription(method, accountsBefore);
    const paymentFlowName = flows[kind];
    const start = this.routes.startRouteOf(paymentFlowName);
    // Use an empty description if the customer returns in another browser, because that browser has no record of the
    // purchase.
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

  /**
   * Opens the next page after the customer has added a bank account for automatic payments: the page with the remaining
   * steps or, if there are none, the list of stored payment methods.
   */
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

/**
 * Empty description, used if this browser has no record of the purchase. Without it, the page would name the paying
 * line as the receiver, although the purchase may be for another line.
 */
const unknownSubject: PaidSubject = {};

const hasBills = (account: UserAccount): boolean => !account.maintenanceMode && planKindOf(account) !== 'prepaid';

function isPayer(account: UserAccount, { accountType, accountNumber }: PaymentReturn): boolean {
  if (account.maintenanceMode) return false;
  const isHome = accountType === 'home';
  if (isHome !== isHomeAccountCheck(account)) return false;
  return [isHome ? account.billingAccountId : account.msisdn, account.displayId].includes(accountNumber);
}
