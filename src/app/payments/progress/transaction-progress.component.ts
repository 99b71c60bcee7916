import { Component, inject } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular';
import { HeaderService } from '@core/events/header.service';
import { accountConfirmationHandOver, progressHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { NavigatorService } from '@core/ui/navigator.service';
import { AccountConfirmationComponent } from '../account-step/account-confirmation.component';
import { handedOver } from '../order/handed-over';
import { OutsidePaymentComponent } from './outside-payment.component';
import { WalletPageComponent } from './wallet-page.component';

/** Follows a payment that goes on outside the app. What was handed over decides what it shows. */
@Component({
  selector: 'kelda-transaction-progress',
  imports: [AccountConfirmationComponent, OutsidePaymentComponent, WalletPageComponent],
  template: `
    @if (confirmation) {
      <kelda-account-confirmation [given]="confirmation" />
    } @else if (given && isWallet) {
      <kelda-wallet-page [given]="given" />
    } @else if (given) {
      <kelda-outside-payment [given]="given" />
    }
  `,
})
export class TransactionProgressComponent implements ViewWillEnter {
  private readonly header = inject(HeaderService);

  protected readonly confirmation = inject(NavigatorService).received(accountConfirmationHandOver);
  protected readonly given = this.confirmation ? undefined : handedOver(progressHandOver);
  protected readonly isWallet = this.given?.method && factsOfMethod(this.given.method).group === 'wallet';

  ionViewWillEnter(): void {
    const shown = this.confirmation ?? this.given;
    if (!shown) return;
    this.header.setHeaderProperties({
      shouldShowBackButton: false,
      titleHeader: '',
      showSimpleHeader: true,
      hideSimpleHeaderForDesktop: true,
    });
  }
}
