import { Injectable, inject } from '@angular/core';
import { moneyOf } from '../format/money';
import { SETTINGS } from '../settings';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { TabsService } from '../tabs/tabs.service';
import { NavigatorService } from '../ui/navigator.service';
import type { PaymentOf, PaymentStart } from '../payment/payment';
import { assertPayable } from '../payment/payment-facts';
import { choiceHandOver } from './hand-overs';
import { newestPayment } from './newest-payment';
import { PaymentRoutesService } from './payment-routes.service';

/** Payment flows that begin with the choice of a payment method. */
export type ChoiceFlow = 'factura' | 'recargas' | 'compras' | 'autopayment';
type Starts = { readonly [Flow in ChoiceFlow]?: PaymentStart<Flow> };

/**
 * Starts the payment of an offer, a top-up or a bill by opening the step for choosing a payment method. This step
 * always shows the payment that was started last in its flow. A second start therefore replaces the first one
 * completely, even if the step is already open.
 */
@Injectable({ providedIn: 'root' })
export class PaymentStartService {
  private readonly starts = inject(SessionState).value<Starts>({});
  private readonly routes = inject(PaymentRoutesService);
  private readonly navigator = inject(NavigatorService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tabs = inject(TabsService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];

  /**
   * Opens the step for choosing a payment method. Throws if the details of a bill contain no way to pay it, so that the
   * bill's widget can show the failure and load the details again. `start` is the page where the payment begins, if
   * that isn't the open one.
   */
  async start(
    asked: PaymentOf<ChoiceFlow>,
    selectedPaymentMethodName?: PaymentStart['selectedPaymentMethodName'],
    start?: string,
  ): Promise<void> {
    const flow = asked.paymentFlowName;
    let payment = asked;
    // Make sure that a bill can be paid before the next page opens. Purchases are checked on that page, because it
    // loads their details and can repeat the request.
    if (asked.paymentFlowName === 'factura') {
      assertPayable({ data: asked.purchaseOrderDetail, config: asked.config });
      payment = newestPayment(asked, asked.purchaseOrderDetail, this.money);
    }
    this.purchase.setPaymentFlow(flow);
    this.starts.update((starts) => ({ ...starts, [flow]: { payment, selectedPaymentMethodName } }));
    // Bill payments have addresses under the open tab, even while the purchases page is open over the tabs.
    const place = start ?? (this.routes.isPaymentFromComprasTab(flow) ? undefined : this.tabs.pathUnderTab());
    await this.navigator.forward(this.routes.getPaymentRoute(flow, 'choice', place), choiceHandOver.of({ payment }));
  }

  /**
   * Returns the payment that was started last in a flow. Templates and effects that call this method are updated when
   * another payment starts.
   */
  latest<Flow extends ChoiceFlow>(flow: Flow): Starts[Flow] {
    return this.starts()[flow];
  }
}
