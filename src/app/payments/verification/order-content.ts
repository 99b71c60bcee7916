/*
 * Turns an open order into the texts, rows and actions of the check. The confirmation settings of
 * the order decide which titles and buttons appear, its data fills the rows, and the caller's flag
 * can rule out changes to the invoice data.
 */
import type { OrderVerification } from '@core/payment-flow/hand-overs';
import type { DetailRowsService } from '../order/detail-rows.service';
import { type CheckNotice, type VerificationContent, commonContent } from './payment-check';

const billFields = ['productType', 'accountId', 'acountNumber', 'dueAmount', 'invoiceId', 'invoiceAmount', 'period'];
const purchaseFields = ['productType', 'categoryName', 'description', 'offerName', 'validity', 'amount'];

/** Returns the content of the last step, the check, for an order that is paid from the wallet or by QR code. */
export function orderContent(
  { payment, order }: OrderVerification,
  rows: DetailRowsService,
  takesInvoiceData: boolean,
): VerificationContent {
  const { data, config, billingDataForm } = order;
  const { confirmationTitle, invoiceDetails, actions, ...titles } = config.confirmation ?? {};
  // The invoice detail comes from the billing form and replaces a `detail` in the order's data,
  // even if the form has none.
  const fields = { ...data, detail: billingDataForm?.detail };
  const edit = actions?.['changeInvoiceDetails'];
  // Properties after the spread replace the defaults of `commonContent` even when they are
  // undefined. A heading without `show` is therefore left out, and doesn't fall back to the
  // default one.
  return {
    ...commonContent(titles),
    heading: confirmationTitle?.show ? confirmationTitle.label : undefined,
    details:
      payment.paymentFlowName === 'factura'
        ? rows.paidRowsOf(payment, fields, [...billFields, 'detail'])
        : rows.purchaseRowsOf(payment, fields, [], [...purchaseFields, 'detail']),
    method: rows.rowsOf(data, ['paymentMethod', 'payerAccount']),
    invoiceTitle: invoiceDetails?.show ? invoiceDetails.label : undefined,
    // Let the customer change the invoice data only if this payment sends it to the back end.
    invoiceEdit: takesInvoiceData && edit?.show ? edit.label : undefined,
    hasTerms: actions?.['termsOfServices']?.show === true,
    actions: actions ?? {},
    notice: noticeOf(order),
  };
}

function noticeOf({ data, config, infoMessage }: OrderVerification['order']): CheckNotice | undefined {
  // Only an explicit false leads to the warning. A missing flag counts as a valid account.
  if (config.isValidNorvoMoneyAccount !== false) return undefined;
  const { register, change } = infoMessage?.actions ?? {};
  const registerUrl = data['redirectUrl']?.value;
  return {
    text: infoMessage?.description?.value ?? '',
    change: change?.show ? change.label : undefined,
    register: register?.show && registerUrl ? { text: register.label ?? '', url: String(registerUrl) } : undefined,
  };
}
