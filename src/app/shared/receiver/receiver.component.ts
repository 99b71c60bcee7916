import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { keepAmountsTogether } from '@core/format/line-breaks';
import type { FollowedPayment, Payment, TopUp } from '@core/payment/payment';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';

type Receiver = Pick<Payment, 'paymentFlowName'> & Pick<TopUp, 'thirdPartyNumber'>;
/** What the head of a payment step describes: a payment, or only the receiving line if nothing has been chosen yet. */
export type PaymentOrReceiver = Receiver | Payment | FollowedPayment;

/**
 * Head of each step of a payment: shows what is paid, for whom and how much. It uses the same record as the payment
 * request, so that it shows exactly what is charged. Before there is a payment, it shows the other line that receives
 * the purchase.
 */
@Component({
  selector: 'kelda-receiver',
  imports: [TranslatePipe],
  template: `
    @if (paid(); as paid) {
      @if (paid.cost; as cost) {
        <strong class="sum">{{ cost.text }}</strong>
      }
      <p [class.lead]="!paid.cost">{{ paid.subject }}</p>
      @if (paid.formerCost; as former) {
        <p class="changed">El monto cambió: antes {{ former.text }}</p>
      }
    } @else if (number(); as number) {
      <p>
        {{
          (payment()?.paymentFlowName === 'recargas' ? 'THIRDPARTY.RECHARGE_TITLE' : 'THIRDPARTY.PACKAGE_TITLE')
            | translate
        }}:
        <strong>{{ number }}</strong>
      </p>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    :host(:empty) {
      display: none;
    }

    p {
      margin: 0;
    }

    .sum {
      display: block;
      color: var(--color-primary);
      font-size: var(--text-figure);
      line-height: 1.25;
    }

    .lead {
      font-size: var(--text-lead);
      font-weight: 600;
    }

    .changed {
      width: fit-content;
      margin-top: var(--space-2);
      padding: var(--space-1) var(--space-3);
      border-radius: var(--radius-small);
      background: var(--color-warning-tint);
      color: var(--color-warning);
      font-weight: 600;
    }
  `,
})
export class ReceiverComponent {
  private readonly country = inject(CountryService);
  private readonly subjects = inject(PaidSubjectService);

  readonly payment = input<PaymentOrReceiver>();

  protected readonly number = computed(() => {
    const payment: Partial<Receiver> = this.payment() ?? {};
    return this.country.getClippedAccountNum(payment.thirdPartyNumber);
  });
  protected readonly paid = computed(() => {
    const payment = this.payment();
    if (!payment || !('selectedAccountNumber' in payment)) return undefined;
    const { product, receiver, buyer, ...sums } = this.subjects.of(payment);
    // Don't describe the payment if neither the purchase nor its price is known. When the customer returns from an
    // outside page, the app may know only the number of the line.
    if (!product && !sums.cost) return undefined;
    const lines = buyer ? `de la línea ${buyer} para ${receiver}` : receiver;
    return { subject: keepAmountsTogether([product, lines].filter(Boolean).join(', ')), ...sums };
  });
}
