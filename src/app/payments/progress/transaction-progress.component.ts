/*
 * Picks one of three views for a payment in progress, using data that the previous page handed
 * over and that is read once, during construction. Data with an `actions` key goes to the account
 * confirmation. Otherwise the group of the payment method decides between the wallet's view and
 * the one for other outside payments.
 */
import { Component, inject } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { HeaderService } from '@core/events/header.service';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { pageData } from '@core/ui/page-entry';
import { AccountConfirmationComponent } from './account-confirmation.component';
import { OutsidePaymentComponent } from './outside-payment.component';
import { WalletPageComponent } from './wallet-page.component';

/** Page that is open while the customer pays outside the app, for example on a bank's page. */
@Component({
  selector: 'kelda-transaction-progress',
  imports: [AccountConfirmationComponent, OutsidePaymentComponent, WalletPageComponent],
  template: `
    @if ('actions' in pageData) {
      <kelda-account-confirmation [confirmation]="pageData" />
    } @else if (isWallet) {
      <kelda-wallet-page [transaction]="pageData" />
    } @else {
      <kelda-outside-payment [transaction]="pageData" />
    }
  `,
})
export class TransactionProgressComponent implements ViewWillEnter {
  private readonly header = inject(HeaderService);

  protected readonly pageData = pageData(progressHandOver)();
  /**
   * Also computed for an account confirmation, where it has no effect, because the template tests
   * for `actions` first.
   */
  protected readonly isWallet = factsOfMethod(this.pageData.method).group === 'wallet';

  ionViewWillEnter(): void {
    // Set on each entry and not in the constructor, because Ionic can keep a page alive and show
    // it again.
    this.header.setHeaderProperties({
      shouldShowBackButton: false,
      titleHeader: '',
      showSimpleHeader: true,
      hideSimpleHeaderForDesktop: true,
    });
  }
}
