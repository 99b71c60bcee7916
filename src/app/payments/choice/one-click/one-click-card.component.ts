/*
 * Shows the stored card or account from the current one-tap offer and asks the parent to pay with
 * it. All that is displayed is derived from signals of the one-click service, so a new offer
 * refreshes rows, title and buttons together. Pressing the button makes no payment here: after the
 * checks, the component only emits `paid`, with the security code if one is needed. If required
 * invoice details are empty, it opens the step for editing them instead, and the edited form goes
 * back into the service's signal.
 */
import { Component, computed, inject, linkedSignal, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { hasStep } from '@core/names/payment-steps';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { TypedAsDirective } from '@shared/forms/typed-as.directive';
import { upTo } from '@shared/forms/typed-digits';
import { CommonLabelValueComponent } from '@shared/label-value/common-label-value.component';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { invoiceDataHandOver, invoiceRows, missingInvoiceFields } from '../../invoice-data/invoice-data';
import { PayOnceService } from '../../order/pay-once.service';
import { PaymentChoiceService } from '../payment-choice.service';
import { OneClickPaymentService } from './one-click-payment.service';

/**
 * Indexed directly by `accountIcon`, so another account method in the offer needs an entry here as
 * well.
 */
const icons = {
  Async_Bancolombia: 'assets/bill-pay-icons/Async_Bancolombia.png',
  Async_Nequi: 'assets/credit-card-icons/nequi-icon.png',
} as const;

/** Card with the stored method that the back end proposes for this order, and the button that pays with it. */
@Component({
  selector: 'kelda-one-click-card',
  imports: [CommonLabelValueComponent, CreditCardInfoPipe, IonButton, TypedAsDirective],
  templateUrl: './one-click-card.component.html',
  styleUrl: './one-click-card.component.scss',
})
export class OneClickCardComponent {
  private readonly choice = inject(PaymentChoiceService);
  private readonly payOnce = inject(PayOnceService);
  private readonly steps = inject(PaymentStepsService);
  protected readonly service = inject(OneClickPaymentService);

  /** Emits when the user presses the button that pays, with the card's security code if one is required. */
  readonly paid = output<string | undefined>();

  private readonly stored = computed(() => this.service.offer()?.paymentMethod);
  protected readonly card = computed(() =>
    this.service.method() === 'creditCard' ? this.stored()?.creditCard : undefined,
  );
  /**
   * The method's name is also the key of its record in the offer's `paymentMethod`. Cards are
   * excluded because `card` handles them, so at most one of the two signals has a value.
   */
  protected readonly account = computed(() => {
    const method = this.service.method();
    return method && method !== 'creditCard' ? this.stored()?.[method] : undefined;
  });
  protected readonly accountIcon = computed(() => {
    const method = this.service.method();
    return method && method !== 'creditCard' ? icons[method] : '';
  });
  protected readonly title = computed(() => {
    const title = this.service.offer()?.titles?.paymentMethodTitle;
    return (title?.show && title.label) || 'Pago rápido';
  });
  protected readonly needsCode = computed(() => this.card()?.extraValidationRequired?.value === true);
  /** Security code of the card, as the user typed it. It is cleared when the back end proposes another payment. */
  protected readonly code = linkedSignal({ source: this.service.offer, computation: () => '' });
  protected readonly asCode = upTo(4);
  /**
   * A card without a security code can be paid even if the back end doesn't show the submit
   * action. An account, or a card that needs its code, depends on that action.
   */
  protected readonly canPay = computed(
    () => this.service.offer()?.actions?.submit?.show || (this.card() !== undefined && !this.needsCode()),
  );
  /**
   * With a required code, "12" keeps the button off and "123" turns it on. Without one, only a
   * running payment does.
   */
  protected readonly isOff = computed(() => this.payOnce.isPaying() || (this.needsCode() && this.code().length < 3));

  protected readonly invoice = computed((): LabelValueRow[] => {
    const form = this.service.billingData();
    const { changeBillingData: change } = this.service.offer()?.actions ?? {};
    const { detail } = form ?? {};
    return [
      ...(detail?.show ? [{ label: detail.label, value: detail.formattedValue }] : []),
      ...invoiceRows(form),
      ...(change?.show ? [{ label: change.label, clickEventName: '', isChoosePaymentMethodButton: true }] : []),
    ];
  });

  /**
   * Repeats the button's condition, so that a call during a running payment emits nothing. The
   * code is emitted before it is cleared; afterwards a card that needs one stays off until the
   * user types it again.
   */
  protected pay(): void {
    if (this.isOff()) return;
    if (missingInvoiceFields(this.service.billingData()).length) return this.redirectToEditInvoiceDetails();
    this.paid.emit(this.needsCode() ? this.code() : undefined);
    this.code.set('');
  }

  protected redirectToEditInvoiceDetails(): void {
    const form = this.service.billingData();
    const payment = this.choice.payment();
    if (!form || !payment || !hasStep(payment.paymentFlowName, 'invoiceData')) return;
    // Writing to the service's signal makes the rows and the check for missing fields use the
    // changed form at once.
    const save = (changed: typeof form) => this.service.billingData.set(changed);
    void this.steps.open(payment.paymentFlowName, invoiceDataHandOver.of({ payment, form, save }));
  }
}
