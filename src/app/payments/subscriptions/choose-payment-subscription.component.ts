/*
 * Works out from the handed-over subscription data which payment methods can be chosen, and passes
 * the chosen one to NewSubscriptionService, which continues with it. A method named by a deep link
 * takes the same path as soon as the page is entered.
 */
import { Component, inject, viewChild } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import { HeaderService } from '@core/events/header.service';
import type { OfferedMethod } from '@core/payment/payment';
import { pageData } from '@core/ui/page-entry';
import { AlertComponent } from '@shared/alert/alert.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { subscriptionChoiceHandOver } from './hand-overs';
import { NewSubscriptionService } from './new-subscription.service';
import { getAllowedPaymentSubscriptionsMethods, getSubscriptionIcon } from './subscriptions';

/**
 * Page on which the user chooses what will pay the bills of the account: a new card, or an account at a bank or wallet.
 */
@Component({
  selector: 'kelda-choose-payment-subscription',
  imports: [AlertComponent, PaymentStepComponent],
  templateUrl: './choose-payment-subscription.component.html',
  styleUrl: './choose-payment-subscription.component.scss',
})
export class ChoosePaymentSubscriptionComponent implements ViewWillEnter {
  private readonly header = inject(HeaderService);
  private readonly newSubscription = inject(NewSubscriptionService);
  private readonly translate = inject(TranslateService);

  private readonly alert = viewChild.required(AlertComponent);
  /**
   * Must stay above the fields that read it, because class fields are initialized in the order of
   * their declaration.
   */
  private readonly pageData = pageData(subscriptionChoiceHandOver)();
  /** Payment method that a deep link has named. It is chosen only once, when the page opens. */
  private asked = this.pageData.selectedPaymentMethodName;
  /**
   * True while a choice is being started, so that a second one can't start another registration or
   * order meanwhile.
   */
  private isChoosing = false;

  protected readonly title = this.pageData.subscriptionsData.config?.paymentMethodsTitle;
  protected readonly paymentMethodsToDisplay = getAllowedPaymentSubscriptionsMethods(this.pageData.subscriptionsData);
  protected readonly getSubscriptionIcon = getSubscriptionIcon;

  ionViewWillEnter(): void {
    this.newSubscription.track('Payment Subscription Options Loaded');
    this.header.setHeaderProperties({
      shouldShowBackButton: true,
      titleHeader: this.title?.label ?? '',
      showSimpleHeader: true,
      hideSimpleHeaderForDesktop: true,
    });
    // Stays undefined if no method was named or the named one isn't among the displayed methods.
    // The page then waits for a choice.
    const asked = this.paymentMethodsToDisplay.find(({ paymentMethodName }) => paymentMethodName === this.asked);
    // Ionic calls this hook again when the user comes back to a page kept in the stack. Without
    // the reset, going back would start the named method once more.
    this.asked = undefined;
    if (asked) void this.goToPaymentDetailsPage(asked);
  }

  protected async goToPaymentDetailsPage(method: OfferedMethod): Promise<void> {
    if (this.isChoosing) return;
    this.isChoosing = true;
    // Removes the error of an earlier attempt before the next one begins.
    this.alert().hideAlert();
    try {
      await this.newSubscription.start(
        method,
        this.pageData.subscriptionsData,
        'fromChoosePaymentSubscriptionComponent',
      );
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure, 'ERROR_MESSAGES.ADD_CARD_ERROR')));
    } finally {
      // Also needed after success, because a user who returns to this page must be able to choose
      // again.
      this.isChoosing = false;
    }
  }
}
