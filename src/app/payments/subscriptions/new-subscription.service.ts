import { Injectable, inject } from '@angular/core';
import type { Subscription } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { CardsApiService } from '@core/api/cards-api.service';
import type { CardWindowSource } from '@core/browser/card-processor.service';
import { DataEventsService } from '@core/events/data-events.service';
import { ComponentName } from '@core/names/components';
import { RouteNames } from '@core/names/routes';
import type { OfferedMethod } from '@core/payment/payment';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import type { PaymentSubscriptionsResponse } from '@core/records/subscriptions';
import { TabsService } from '@core/tabs/tabs.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { CardRegistrationService } from '../stored-methods/card-registration.service';
import { addCardHandOver } from './hand-overs';
import { getWompiSubscriptionCount } from './subscriptions';

/** Opens the page on which a card, or an account at a bank or wallet, is stored to pay the bills of the account. */
@Injectable({ providedIn: 'root' })
export class NewSubscriptionService {
  private readonly cards = inject(CardsApiService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly navigator = inject(NavigatorService);
  private readonly orders = inject(PurchaseOrdersService);
  private readonly page = inject(PageService);
  private readonly registrations = inject(CardRegistrationService);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private registration?: Subscription;

  /**
   * Lets the user store a card or a paying account for later bills. `option` is the chosen payment method. The list of
   * stored payment methods later shows whether it was added. Rejects if the user can't begin, for example because a
   * request has failed.
   */
  async start(
    option: OfferedMethod,
    subscriptions: PaymentSubscriptionsResponse | undefined,
    source: CardWindowSource,
  ): Promise<void> {
    this.track('Payment Subscription Option Selected', {
      option_selected: option.label,
      payment_method: option.paymentMethodName,
    });
    if (option.paymentMethodName === 'bancard') return this.register(source);
    if (option.paymentMethodName !== 'creditCard') {
      return this.orders.continueNewPaymentSubscription(option, getWompiSubscriptionCount(subscriptions));
    }
    // Load the key that encrypts card data before the page for a new card opens. If that fails, the page loads the key
    // itself.
    this.cards.getPublicKey(2).catch(() => undefined);
    const handOver = addCardHandOver.of({ addSubscriptionFlow: true });
    await this.navigator.forward(this.tabs.pathUnderTab(RouteNames.addCard), handOver);
  }

  track(event: string, properties: Record<string, unknown> = {}): void {
    this.tracking.segmentTrack(event, { journey: 'subscriptions', ...properties });
  }

  private async register(source: CardWindowSource): Promise<void> {
    this.registration?.unsubscribe();
    const outcome = await this.registrations.registerNew(source);
    this.registration = outcome?.subscribe(async ({ isAdded, message }) => {
      if (this.page.getPageName() === RouteNames.choose_subcription) {
        await this.navigator.backTo(`/${this.tabs.getTabByComponentName(ComponentName.ManageSubscriptionComp)}`);
      }
      this.dataEvents.setDataEvent('add_payment_subscription_card', [message, isAdded ? 'success' : 'error']);
    });
  }
}
