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

/** The flows that begin with the choice of a payment method. */
export type ChoiceFlow = 'factura' | 'recargas' | 'compras' | 'autopayment';
type Starts = { readonly [Flow in ChoiceFlow]?: PaymentStart<Flow> };

/**
 * The one door into a payment: offer, top-up and billing cards and links from outside open the choice of a method
 * here. The choice shows the latest start of its flow, so that a second start, also one that finds it open,
 * replaces the first with all that belongs to it.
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
   * Fails, and opens nothing, when a bill's details leave no way to pay it: its card tells so and can ask again.
   * `start` is for who comes from elsewhere.
   */
  async start(
    asked: PaymentOf<ChoiceFlow>,
    selectedPaymentMethodName?: PaymentStart['selectedPaymentMethodName'],
    start?: string,
  ): Promise<void> {
    const flow = asked.paymentFlowName;
    let payment = asked;
    // Purchases are asked for what they cost, and for their methods, later, where that can be repeated.
    if (asked.paymentFlowName === 'factura') {
      assertPayable({ data: asked.purchaseOrderDetail, config: asked.config });
      payment = newestPayment(asked, asked.purchaseOrderDetail, this.money);
    }
    this.purchase.setPaymentFlow(flow);
    this.starts.update((starts) => ({ ...starts, [flow]: { payment, selectedPaymentMethodName } }));
    // Bills are paid below their tab, never below the purchases page.
    const place = start ?? (this.routes.isPaymentFromComprasTab(flow) ? undefined : this.tabs.pathUnderTab());
    await this.navigator.forward(this.routes.getPaymentRoute(flow, 'choice', place), choiceHandOver.of({ payment }));
  }

  /** A signal read: whoever shows it follows it. */
  latest<Flow extends ChoiceFlow>(flow: Flow): Starts[Flow] {
    return this.starts()[flow];
  }
}
