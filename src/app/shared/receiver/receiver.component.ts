import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import type { Payment, TopUp } from '@core/payment/payment';

/** Names the other line that gets a purchase, on each step up to its payment. For the own line it shows nothing. */
@Component({
  selector: 'kelda-receiver',
  imports: [TranslatePipe],
  template: `
    @if (number(); as number) {
      <p>
        {{ (isTopUp() ? 'THIRDPARTY.RECHARGE_TITLE' : 'THIRDPARTY.PACKAGE_TITLE') | translate }}:
        <strong>{{ number }}</strong>
      </p>
    }
  `,
  styles: `
    p {
      margin: 0 0 var(--space-4);
    }
  `,
})
export class ReceiverComponent {
  private readonly country = inject(CountryService);

  readonly payment = input<Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'thirdPartyNumber'>>();

  protected readonly number = computed(() => this.country.getClippedAccountNum(this.payment()?.thirdPartyNumber));
  protected readonly isTopUp = computed(() => this.payment()?.paymentFlowName === 'recargas');
}
