import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import type { FollowedPayment, Payment, TopUp } from '@core/payment/payment';
import { PaidSubjectService } from '@core/purchases/paid-subject.service';

type Receiver = Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'thirdPartyNumber'>;

/**
 * Names the other line that gets a purchase, on each step up to its payment. Of a whole payment it says what is paid, for
 * whom and how much, as it is sent: some steps pay without another look at that.
 */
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
    @if (paid(); as paid) {
      <p>
        {{ paid.subject }}
        @if (paid.cost; as cost) {
          <strong>{{ cost.text }}</strong>
        }
        @if (paid.formerCost; as former) {
          (antes {{ former.text }})
        }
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
  private readonly subjects = inject(PaidSubjectService);

  readonly payment = input<Receiver | Payment | FollowedPayment>();

  protected readonly number = computed(() => {
    const payment: Partial<Receiver> = this.payment() ?? {};
    return this.country.getClippedAccountNum(payment.thirdPartyNumber);
  });
  protected readonly isTopUp = computed(() => this.payment()?.paymentFlowName === 'recargas');
  protected readonly paid = computed(() => {
    const payment = this.payment();
    // An enrolment pays bills that nobody knows yet.
    if (!payment || !('selectedAccountNumber' in payment) || payment.paymentFlowName === 'autopayment')
      return undefined;
    const { product, receiver, buyer, ...sums } = this.subjects.of(payment);
    const lines = buyer ? `de la línea ${buyer} para ${receiver}` : receiver;
    return { subject: [product, lines].filter(Boolean).join(', ') + (sums.cost ? ':' : ''), ...sums };
  });
}
