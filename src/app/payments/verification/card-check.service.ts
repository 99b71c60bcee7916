/*
 * Builds the content of the check for a card payment and carries the payment out. `contentOf`
 * joins the general texts, the rows about what is paid, which `subjectOf` chooses by the payment
 * flow, and the rows about the card. `pay` encrypts the card and then either enrols it in
 * automatic payment or pays with it. The class keeps no state between calls: its methods work from
 * the verification passed to them.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { renewsItself } from '@core/payment/payment';
import { Unpaid } from '@core/api/paying-request';
import type { CardVerification } from '@core/payment-flow/hand-overs';
import type { BackendValue } from '@core/records/backend';
import type { BillingDataForm } from '@core/records/cards';
import type { CardPaymentRequest } from '@core/records/orders';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { CardPaymentService } from '../order/card-payment.service';
import { DetailRowsService } from '../order/detail-rows.service';
import type { PaymentEnd } from '../order/summary.service';
import { type PaymentCheck, type VerificationContent, commonContent } from './payment-check';

type Fields = Record<string, BackendValue | null | undefined>;

const billFields = ['productType', 'accountId', 'acountNumber', 'dueAmount', 'invoiceId', 'invoiceAmount', 'period'];
const enrollmentFields = ['transactionType', 'accountNumber', 'accountToEnroll', 'invoiceAmount'];
const amountFields = ['subtotalAmount', 'tax', 'amount'];
const enrollmentNote = '* El monto está sujeto a cambios por servicios adicionales contratados durante el mes.';

/** Reason of the error `Unpaid` if the key that encrypts card data can't be loaded. Another try would fail, too. */
export const NO_CARD_KEY = 'no card key';

/**
 * Content and pay button of the last step, the check, for payments with a stored or new card and for the enrolment in
 * automatic payment.
 */
@Injectable()
export class CardCheck implements PaymentCheck<CardVerification> {
  private readonly cards = inject(CardPaymentService);
  private readonly country = inject(CountryService);
  private readonly rows = inject(DetailRowsService);

  contentOf(verification: CardVerification): VerificationContent {
    const { config } = verification.order;
    // The order's config supplies the general texts if the payment renews itself; otherwise
    // `commonContent` gets an empty record. `subjectOf` is spread later, so a heading or subtitle
    // from it replaces a general one, even with undefined.
    return {
      ...commonContent(renewsItself(verification.payment) ? config : {}),
      ...this.subjectOf(verification),
      method: cardRows(verification),
      actions: config.actions ?? {},
    };
  }

  /**
   * Returns the form for the invoice data. Undefined for bills and automatic payments, because the customer can't change
   * the invoice data there.
   */
  invoiceFormOf({ payment, order }: CardVerification): BillingDataForm | null | undefined {
    return ['factura', 'autopayment'].includes(payment.paymentFlowName) ? undefined : order.billingDataForm;
  }

  /**
   * Encrypting comes first, and a failure there is thrown as `Unpaid`, since no payment has been
   * requested yet. `enroll` and `pay` are called outside the `try`, so their errors reach the
   * caller unchanged and aren't mistaken for a failed encryption.
   */
  async pay(verification: CardVerification, invoice?: BillingDataForm): Promise<PaymentEnd | undefined> {
    const { payment, card } = verification;
    let sealed: CardPaymentRequest;
    try {
      sealed = await this.cards.encryptCard(card);
    } catch (failure) {
      // An `Unpaid` from the encryption already has its reason, which wrapping it again would
      // replace.
      if (failure instanceof Unpaid) throw failure;
      // If the key that encrypts the card couldn't be loaded because the connection was lost, let the customer try
      // again.
      throw new Unpaid((failure as { status?: number }).status === 0 ? failure : NO_CARD_KEY);
    }
    if (payment.paymentFlowName === 'autopayment') return this.cards.enroll(payment, sealed);
    // The check above has narrowed the type of `payment`, but not that of `verification`, hence
    // the copy with `payment` put in again.
    return this.cards.pay({ ...verification, payment }, sealed, invoice);
  }

  private subjectOf(
    verification: CardVerification,
  ): Partial<VerificationContent> & Pick<VerificationContent, 'details'> {
    const { payment, order } = verification;
    const data: Fields = order.data;
    switch (payment.paymentFlowName) {
      case 'factura': {
        const fields = [...billFields, 'detail', 'validity', ...amountFields];
        // The order's data is spread last, so its values win: if payment and order both hold a
        // `dueAmount`, the order's is used.
        return { details: this.rows.paidRowsOf(payment, { ...payment.purchaseOrderDetail, ...data }, fields) };
      }
      case 'autopayment': {
        const { data: enrollment, config } = payment.enrollmentDetail;
        const { title, description, note } = order.config.summary ?? {};
        // Where `unified` is set, subtitle, details title and note come from the back end, and the
        // details title has a fixed fallback. Elsewhere all three are fixed.
        const { unified } = this.country.rules;
        return {
          heading: title?.show ? title.value : undefined,
          subtitle: unified ? description : 'AUTOPAY.VERIFICATION_SUB_TITLE',
          detailsTitle: (unified && config?.title?.value) || 'BILLPAY.AUTOPAYMENT_DETAILS',
          details: this.rows.paidRowsOf(payment, { ...enrollment, ...data }, [
            ...enrollmentFields,
            'detail',
            ...amountFields,
          ]),
          note: unified ? note : enrollmentNote,
        };
      }
      default: {
        // A renewal ('autoPacks') is described by `description` instead of `detail`, and gets no
        // invoice detail, even if the order holds one.
        const isRenewal = payment.paymentFlowName === 'autoPacks';
        const product = ['offerName', isRenewal ? 'description' : 'detail', 'period', 'validity'];
        const price = ['categoryName', ...amountFields, 'nextPayment', 'frequency', 'invoiceDetail'];
        const invoiceDetail = isRenewal ? undefined : order.billingDataForm?.detail;
        return { details: this.rows.purchaseRowsOf(payment, { ...data, invoiceDetail }, product, price) };
      }
    }
  }
}

/**
 * Not every type of card has a `name`, hence the `in` check. A card without `idcard` asks for its
 * number to be masked. Month and year are joined as they come: 5 and 2030 give '5/2030'.
 */
function cardRows({ card }: CardVerification): LabelValueRow[] {
  const isLabelTransRequired = true;
  return [
    { label: 'BILLPAY.PAY_METHOD', value: card.cardType, isLabelTransRequired },
    { label: 'BILLPAY.NAME', value: 'name' in card ? card.name : undefined, isLabelTransRequired },
    {
      label: 'BILLPAY.CARD',
      value: card.numberCard,
      isLabelTransRequired,
      isHalfCreditCardMaskRequired: card.idcard === undefined,
    },
    { label: 'BILLPAY.EXPIRATION', value: `${card.expirationMonth}/${card.expirationYear}`, isLabelTransRequired },
  ];
}
