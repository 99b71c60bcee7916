import { Component, inject } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { HeaderService } from '@core/events/header.service';
import { progressHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { pageData } from '@core/ui/page-entry';
import { AccountConfirmationComponent } from './account-confirmation.component';
import { OutsidePaymentComponent } from './outside-payment.component';
import { WalletPageComponent } from './wallet-page.component';

/** Follows a payment that goes on outside the app. The data from the previous page decides which part it shows. */
@Component({
  selector: 'kelda-transaction-progress',
  imports: [AccountConfirmationComponent, OutsidePaymentComponent, WalletPageComponent],
  template: `
    @if ('actions' in given) {
      <kelda-account-confirmation [given]="given" />
    } @else if (isWallet) {
      <kelda-wallet-page [given]="given" />
    } @else {
      <kelda-outside-payment [given]="given" />
    }
  `,
})
export class TransactionProgressComponent implements ViewWillEnter {
  private readonly header = inject(HeaderService);

  protected readonly given = pageData(progressHandOver)();
  protected readonly isWallet = factsOfMethod(this.given.method).group === 'wallet';

  ionViewWillEnter(): void {
    this.header.setHeaderProperties({
      shouldShowBackButton: false,
      titleHeader: '',
      showSimpleHeader: true,
      hideSimpleHeaderForDesktop: true,
    });
  }
}
