/*
 * Turns a payment that waits for confirmation into the headings, rows and actions of the check.
 * `contentOf` starts from common headings and branches on the way of paying: by card, by line, or
 * else with a recharge card's code. Card payments go on to `cardContent`, which branches again on
 * the payment flow; its purchases share `purchaseRows` with payments by line. Each branch is
 * spread over the common headings, so it can replace them.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import type { CardVerification, DirectVerification, Verification } from '@core/purchases/hand-overs';
import type { BackendValue } from '@core/records/backend';
import type { CheckTitles } from '@core/records/orders';
import { PurchaseStateService } from '@core/session/purchase-state.service';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { DetailRowsService } from '../order/detail-rows.service';
import { type Actions, labelOf } from '../order/shown-actions';

/**
 * Order records seen as a plain map by field name, so that rows can be picked by key. A field may
 * be missing or null.
 */
type Fields = Record<string, BackendValue | null | undefined>;

/** What the check of the data shows. Texts may be keys. */
export interface VerificationContent {
  heading?: string | null;
  subtitle?: string | null;
  /** What the method means for the user's money. */
  message?: string | null;
  detailsTitle: string;
  details: LabelValueRow[];
  note?: string | null;
  methodTitle: string;
  method: LabelValueRow[];
  actions: Actions;
}

const billFields = ['productType', 'accountId', 'acountNumber', 'dueAmount', 'invoiceId', 'invoiceAmount', 'period'];
const enrollmentFields = ['transactionType', 'accountNumber', 'accountToEnroll', 'invoiceAmount'];
/**
 * Shared by bills, enrollments and purchases by card, so a change here reaches all three. Payments
 * by line list only 'amount'.
 */
const amountFields = ['subtotalAmount', 'tax', 'amount'];
const enrollmentNote = '* El monto está sujeto a cambios por servicios adicionales contratados durante el mes.';

/** Lists what is about to be paid, for whom, how much and with what: from the very records that are sent. */
@Injectable({ providedIn: 'root' })
export class VerificationContentService {
  private readonly country = inject(CountryService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly rows = inject(DetailRowsService);

  contentOf(given: Verification): VerificationContent {
    // A title from the back end needs both its `show` flag and a label that isn't empty; otherwise
    // the common key is used.
    const { orderDetailsTitle, paymentMethodsTitle } = this.titlesOf(given);
    const common = {
      heading: 'BILLPAY.Verification_SUMMARY',
      detailsTitle: (orderDetailsTitle?.show && orderDetailsTitle.label) || 'BILLPAY.PAYMENT_DETAILS',
      methodTitle: (paymentMethodsTitle?.show && paymentMethodsTitle.label) || 'BILLPAY.WAY_TO_PAY',
    };
    if (given.by === 'card') {
      const actions = given.order.config.actions ?? {};
      return { ...common, ...this.cardContent(given), method: cardRows(given), actions };
    }
    if (given.by === 'line') {
      // Without a confirmation in the option, the message is undefined and the actions are empty,
      // so no button text comes from the back end.
      const { message, actions } = given.option.confirmation ?? {};
      return {
        ...common,
        message: message?.show ? message.label : undefined,
        details: this.purchaseRows(given, given.details.data, ['detail', 'period', 'validity'], ['amount']),
        method: lineRows(given),
        actions: actions ?? {},
      };
    }
    // `||` rather than `??`, so that an empty third-party number also falls back to the selected
    // account.
    const number = this.country.getClippedAccountNum(
      given.payment.thirdPartyNumber || given.payment.selectedAccountNumber,
    );
    // The table of Costa Rica has no keys for these texts.
    return {
      ...common,
      details: [
        { label: 'Tipo de producto:', value: 'Recargas' },
        { label: 'Número de línea:', value: number },
      ],
      method: [
        { label: 'BILLPAY.PAY_METHOD', value: 'Tarjeta de recarga', isLabelTransRequired: true },
        { label: 'Código secreto:', value: given.barCodeInput },
      ],
      actions: { confirm: { show: true, label: 'GENERIC.CONFIRM' } },
    };
  }

  /**
   * Finds the titles that may replace the common ones. A card payment has them only while
   * `isAutoPacksRecurrent()` holds, and other payments only if their package has a confirmation.
   * In all other cases the empty object leads to the default keys.
   */
  private titlesOf(given: Verification): CheckTitles {
    if (given.by === 'card') return this.purchase.isAutoPacksRecurrent() ? given.order.config : {};
    return ('packageInfo' in given.payment && given.payment.packageInfo.confirmation) || {};
  }

  /**
   * Only `details` is required, because the caller spreads the result over the common headings. A
   * key that is present but undefined still replaces the common value.
   */
  private cardContent(given: CardVerification): Partial<VerificationContent> & Pick<VerificationContent, 'details'> {
    const { payment, order } = given;
    const data: Fields = order.data;
    // Bills and enrollments have their own lists. Any other flow ends in the default case and is
    // shown as a purchase.
    switch (payment.paymentFlowName) {
      case 'factura': {
        const fields = [...billFields, 'detail', 'validity', ...amountFields];
        // The order data is spread last and wins: if both records have 'amount', the row shows the
        // one of the order.
        return { details: this.rows.rowsOf({ ...payment.purchaseOrderDetail, ...data }, fields) };
      }
      case 'autopayment': {
        const { data: enrollment, config } = payment.enrollmentDetail;
        const { title, description, note } = order.config.summary ?? {};
        // Decides three texts together. If true, subtitle, title and note come from the back end,
        // and only the title has a fallback. If false, all three are fixed texts.
        const isUnified = this.country.isCurrentCountry();
        // The heading is undefined when the title isn't to be shown. That removes the common
        // heading instead of keeping it.
        return {
          heading: title?.show ? title.value : undefined,
          subtitle: isUnified ? description : 'AUTOPAY.VERIFICATION_SUB_TITLE',
          detailsTitle: (isUnified && config?.title?.value) || 'BILLPAY.AUTOPAYMENT_DETAILS',
          details: this.rows.rowsOf({ ...enrollment, ...data }, [...enrollmentFields, 'detail', ...amountFields], true),
          note: isUnified ? note : enrollmentNote,
        };
      }
      default: {
        // Both conditions must hold: the recurrent mode and an enrolled id. The product rows are
        // then 'offerName', 'description', 'period', 'validity'; otherwise 'detail' takes the
        // place of 'description'.
        const isRenewal = this.purchase.isAutoPacksRecurrent() && this.purchase.autoPackEnrolledId();
        const product = ['offerName', isRenewal ? 'description' : 'detail', 'period', 'validity'];
        const price = ['categoryName', ...amountFields, 'nextPayment', 'frequency'];
        return { details: this.purchaseRows(given, data, product, price) };
      }
    }
  }

  /** The line that gets it stands between the product and its price; back ends have two names for it. */
  private purchaseRows(
    { payment }: CardVerification | DirectVerification,
    data: object | null | undefined,
    product: string[],
    price: string[],
  ): LabelValueRow[] {
    const thirdPartyAccountNumber = 'thirdPartyNumber' in payment ? payment.thirdPartyNumber : undefined;
    // 'accountNumber' is used only if the back end marks it as shown. With `{ accountNumber: {
    // show: false } }`, or with no data at all, the key is 'msisdn'.
    const keyName = (data as Fields | null | undefined)?.['accountNumber']?.show ? 'accountNumber' : 'msisdn';
    // The entry for the line is an object instead of a plain key, because it also carries the
    // third-party number of the payment.
    return this.rows.rowsOf(data, [...product, { keyName, thirdPartyAccountNumber }, ...price]);
  }
}

/**
 * A card without `idcard` asks for the half mask on its number, a card with one doesn't. The name
 * is undefined for cards that have no such member. Month '05' and year '27' give '05/27'.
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

function lineRows({ method, option }: DirectVerification): LabelValueRow[] {
  const { label, description } = option;
  const isBalance = method === 'coreBalance';
  // A label from the back end is shown as it is. Only the balance has a key to fall back on, which
  // then needs translation; another method without a label gets no name.
  const name = label || (isBalance ? 'SALDO_PURCHASE.TITLE' : undefined);
  return [
    { label: 'BILLPAY.PAY_METHOD', value: name, isLabelTransRequired: true, isValueTransRequired: !label },
    {
      label: 'VERIFYDETAILS.SALDOACTUAL',
      value: isBalance ? description?.formattedValue : undefined,
      isLabelTransRequired: true,
    },
  ];
}

/** What the pay button says; nothing when the back end lets nobody pay. */
export function submitButtonLabel(actions: Actions): string | undefined {
  return labelOf(actions, ['purchase', 'confirm', 'summarySubmit', 'submit'], 'GENERIC.CONFIRM');
}
