import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import type { AccountType } from '../names/accounts';
import type { PaymentFlowName } from '../names/payments';
import type { CardPaymentRequest, OrderStatus } from '../records/orders';
import { PurchaseStateService } from '../session/purchase-state.service';
import { address, withQuery } from './address';
import { KeldaApiService, answerOf } from './kelda-api.service';

export interface PurchaseLines {
  /** The id of the line that pays, as `getSubscriberId` gives it. */
  accountNumber: string;
  /** The line that gets the package or top-up. */
  targetMsisdn: string;
}

/** A force makes the back end settle the order's state before it answers; the last question always does. */
interface StatusQuestion {
  attempt: number;
  force?: boolean;
}

const lastBillAttempt = 5;

/** Confirms the purchase order under way (`PurchaseStateService.transactionId`) and asks how it stands. */
@Injectable({ providedIn: 'root' })
export class PaymentsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly accounts = inject(AccountsService);
  private readonly purchase = inject(PurchaseStateService);

  /** Pays a package or top-up. */
  rechargeAndPackagePurchaseOrder(
    body: CardPaymentRequest,
    flow: PaymentFlowName,
    { accountNumber, targetMsisdn }: PurchaseLines,
  ): Promise<unknown> {
    const url = withQuery(this.purchaseOrder(flow, accountNumber), {
      targetMsisdn: flow === 'autoPacks' ? undefined : targetMsisdn,
      _format: 'json',
    });
    const errorEvent = flow === 'recargas' ? 'recargaPurchaseOrder' : 'buyPackagePurchaseOrder';
    return answerOf(this.api.putData(url, body, { errorEvent }));
  }

  rechargeAndPacakgeOrderStatus(
    flow: PaymentFlowName,
    { accountNumber, targetMsisdn }: PurchaseLines,
    { attempt, lastAttempt, force }: StatusQuestion & { lastAttempt: number },
  ): Promise<OrderStatus | undefined> {
    const url = withQuery(this.purchaseOrder(flow, accountNumber) + '/status', {
      targetMsisdn,
      attempt,
      force: force || attempt === lastAttempt || undefined,
      _format: 'json',
    });
    return answerOf(
      this.api.getData(url, {
        errorEvent: flow === 'recargas' ? 'recargaStatus' : 'buyPackageStatus',
        endpointLabel:
          '{this.getServerURL(true)}/api/v2.0/payment/{accountType}/{transactionType}/subscribers/{accountNumber}' +
          '/purchaseorders/{this.appUtil.transactionId}/status' +
          '?targetMsisdn={currentAccount}&attempt={countInterval}&force=true&_format=json',
      }),
    );
  }

  /** Pays a bill. */
  sendPayment(body: CardPaymentRequest, type: AccountType, id: string): Promise<unknown> {
    const holder = this.accounts.getSubscriptionType();
    const order = this.purchase.transactionId();
    const path = address`/api/v2.0/payment/${type}/invoices/${holder}/${id}/purchaseorders/${order}?_format=json`;
    return answerOf(this.api.putData(this.api.getServerURL(true) + path, body, { errorEvent: 'send_payment' }));
  }

  /** How the payment of a bill stands, or of a package that renews itself. */
  orderPaymentStatus(
    type: AccountType,
    order: { id: string; purchaseOrderId: string; targetMsisdn: string },
    { attempt, force }: StatusQuestion,
  ): Promise<OrderStatus | undefined> {
    const isRenewal = this.purchase.isAutoPacksRecurrent();
    const kind = isRenewal ? 'autopackets' : 'invoices';
    const holder = this.accounts.getSubscriptionType();
    const path = address`/api/v2.0/payment/${type}/${kind}/${holder}/${order.id}/purchaseorders/${order.purchaseOrderId}/status`;
    const question = { attempt, force: force || attempt === lastBillAttempt || undefined, _format: 'json' };
    const query = isRenewal ? { ...question, renew: true } : { targetMsisdn: order.targetMsisdn, ...question };
    const labelQuery = withQuery('', query).replace(/targetMsisdn=[^&]*/, 'targetMsisdn={currentAccount}');
    return answerOf(
      this.api.getData(this.api.getServerURL(true) + withQuery(path, query), {
        errorEvent: 'payment_status',
        endpointLabel:
          '{this.getServerURL(true)}/api/v2.0/payment/{accountType}/{purchaseType}/{billingType}/{accountNumber}' +
          `/purchaseorders/{transactionId}/status${labelQuery}`,
      }),
    );
  }

  private purchaseOrder(flow: PaymentFlowName, accountNumber: string): string {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const kind = flow === 'recargas' ? 'topups' : this.purchase.getPurchasesType();
    const order = this.purchase.transactionId();
    const path = address`/api/v2.0/payment/${type}/${kind}/subscribers/${accountNumber}/purchaseorders/${order}`;
    return this.api.getServerURL(true) + path;
  }
}
