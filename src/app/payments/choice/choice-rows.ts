/*
 * Builds the rows with which the page for choosing a method describes a payment. The flow decides
 * which record and which list of fields go to the rows service. Packages and top-ups also get a
 * button for changing the line and a row for what is included.
 */
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import type { OrderDetails } from '@core/records/orders';
import type { ChoiceFlow } from '@core/payment-flow/payment-start.service';
import type { PackagePurchase, PaymentOf, TopUp } from '@core/payment/payment';
import { type DetailField, type DetailRowsService, includeRow } from '../order/detail-rows.service';

/**
 * Name of the button with which the customer changes the line that receives the purchase. The button's click event
 * contains this name.
 */
export const CHANGE_NUMBER = 'thirdPartyRecharge';

const billFields = [
  'productType',
  'period',
  'validity',
  'accountId',
  'acountNumber',
  'dueAmount',
  'invoiceAmount',
  'invoiceId',
];
const enrollmentFields = ['transactionType', 'accountNumber', 'accountToEnroll', 'invoiceAmount'];

/**
 * Returns the rows that describe a payment: what is paid, for whom and how much. `details` belong to a package or
 * top-up.
 */
export function choiceRows(
  rows: DetailRowsService,
  payment: PaymentOf<ChoiceFlow>,
  details: OrderDetails | undefined,
): LabelValueRow[] {
  switch (payment.paymentFlowName) {
    case 'factura':
      // A bill without details gives an empty list, not an error.
      return payment.purchaseOrderDetail ? rows.paidRowsOf(payment, payment.purchaseOrderDetail, billFields) : [];
    case 'autopayment':
      return rows.paidRowsOf(payment, payment.enrollmentDetail.data, enrollmentFields);
    // Packages and top-ups get their details separately from the payment, so the list is empty as
    // long as there are none.
    default:
      return details?.data ? purchaseRows(rows, payment, details) : [];
  }
}

function purchaseRows(
  rows: DetailRowsService,
  payment: PackagePurchase | TopUp,
  { data, config }: OrderDetails,
): LabelValueRow[] {
  const { fullDescription, changeMsisdn } = config?.actions ?? {};
  const fields: (DetailField | string)[] = [
    { keyName: 'detail', canShowDataWithMoreOption: fullDescription?.show, moreButtonLabel: fullDescription?.label },
    'validity',
    { keyName: 'msisdn', thirdPartyAccountNumber: payment.thirdPartyNumber },
    'subtotalAmount',
    'tax',
    'amount',
    'period',
  ];
  const changeNumber = {
    label: changeMsisdn?.label || 'Cambiar número',
    clickEventName: CHANGE_NUMBER,
    isChoosePaymentMethodButton: true,
  };
  const listed = rows.paidRowsOf(payment, data, fields);
  // Counts the rows about the line, so that the button follows directly after them. With rows for
  // detail, msisdn and amount, the count is 2 and the button becomes the third row. This relies on
  // the three names standing first in `fields` and on the rows keeping that order.
  const lineEnd = listed.filter(({ field = '' }) => ['detail', 'validity', 'msisdn'].includes(field)).length;
  return [
    ...listed.slice(0, lineEnd),
    ...(changeMsisdn?.show ? [changeNumber] : []),
    ...listed.slice(lineEnd),
    ...includeRow(data?.include, config?.imagePath),
  ];
}
