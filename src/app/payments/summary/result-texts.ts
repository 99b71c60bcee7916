import { factsOfMethod, outcomeTexts, paymentFlows } from '@core/payment/payment-facts';
import type { PaymentSummary } from '../order/summary.service';
import type { SummaryDetails } from './detail-blocks';

/**
 * Text about the outcome of a payment, with its element id. `words` contains its parts, which are translation keys or
 * texts that are shown as they are.
 */
export interface ResultText {
  id: string;
  words: readonly string[];
}

export interface ResultTexts {
  title: ResultText;
  texts: readonly ResultText[];
}

/** Returns the texts about the outcome of a payment: those of the back end, or else those of the payment flow. */
export function resultTexts(
  summary: PaymentSummary,
  { amount, cardEnd }: Pick<SummaryDetails, 'amount' | 'cardEnd'> = {},
  email = '',
): ResultTexts {
  const { orderStatus, payment, method, response } = summary;
  const flow = outcomeTexts(payment.paymentFlowName, method);
  const fromBackEnd = backEndTexts(summary);
  const texts = ([titleId, title]: [string, string], [textId, text]: [string, string]): ResultTexts => ({
    title: { id: titleId, words: [title] },
    texts: text ? [{ id: textId, words: [text] }] : [],
  });

  if (orderStatus === 'success' && response?.['subscriptionDeleted']) {
    const { titleMessage, description } = response;
    return texts(['titleMessage', textOf(titleMessage)], ['responseDescription', textOf(description)]);
  }
  if (factsOfMethod(method).confirmedHere && orderStatus !== 'failed') {
    // Refer the customer to the bank's app, because only that app knows the outcome.
    const ids =
      orderStatus === 'success' ? ['primaryTitle', 'secondaryFailedWarningMsg'] : ['orderStatus', 'orderStatusDetails'];
    return texts([ids[0], ''], [ids[1], 'SUMMARY.ASYNCNEQUISECONDARYWARNINGTITLE']);
  }
  if (orderStatus !== 'success') {
    const isBalance = method === 'coreBalance';
    const [title, text] =
      isBalance && orderStatus === 'failed'
        ? [paymentFlows.compras.texts.failed[0], flow.failed[1]]
        : flow[orderStatus];
    const ids = isBalance
      ? ['resultLabelPrimaryFailTitle1', 'responseErrorResultValue']
      : ['orderStatus', 'orderStatusDetails'];
    return texts([ids[0], fromBackEnd.title || title], [ids[1], fromBackEnd.text || text]);
  }
  const title = fromBackEnd.title || flow.success;
  if (payment.paymentFlowName === 'autopayment') {
    return texts(['primarySuccessTitle3', title], ['secondarySuccessTitle3', fromBackEnd.text]);
  }
  if (fromBackEnd.text || !fromBackEnd.isSwitchedOff) {
    return texts(['primaryTitle', title], ['secondaryFailedWarningMsg', fromBackEnd.text]);
  }
  return { title: { id: 'primaryTitle', words: [title] }, texts: confirmation(summary, { amount, cardEnd }, email) };
}

/**
 * Returns the back end's texts about the outcome of a payment. The back end can mark its text about a success as
 * hidden, but texts about other outcomes are always shown.
 */
function backEndTexts({ orderStatus, response }: PaymentSummary) {
  const { message, config, result } = response ?? {};
  if (orderStatus === 'failed' && textOf(message)) return { title: textOf(message), text: '' };
  const words = config?.message ?? config?.description;
  if (words) return { title: textOf(words.title), text: textOf(words.body) };
  const reason = orderStatus === 'failed' ? textOf(response?.['error']) : '';
  const isHidden = orderStatus === 'success' && result?.show === false;
  return {
    title: isHidden ? '' : textOf(result?.label),
    text: isHidden ? '' : reason || textOf(result?.formattedValue),
    isSwitchedOff: isHidden && !result?.formattedValue,
  };
}

function confirmation(
  { payment }: PaymentSummary,
  { amount, cardEnd }: Pick<SummaryDetails, 'amount' | 'cardEnd'>,
  email: string,
): ResultText[] {
  if (payment.paymentFlowName === 'factura') {
    const words = ['SUMMARY.SECONDARYSUCCESSPAGARTITLE', ':', email];
    return email ? [{ id: 'secondarySuccessPagarTitleEmail', words }] : [];
  }
  if (payment.paymentFlowName !== 'recargas') {
    return [{ id: 'secondarySuccessTitle', words: ['SUMMARY.SECONDARYSUCCESSTITLE'] }];
  }
  if (!amount) return [];
  return [
    { id: 'secondarySuccessTitle1', words: ['SUMMARY.SECONDARYSUCCESSTITLE1', amount] },
    ...(cardEnd ? [{ id: 'secondarySuccessTitle2', words: ['SUMMARY.SECONDARYSUCCESSTITLE2', cardEnd] }] : []),
  ];
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
