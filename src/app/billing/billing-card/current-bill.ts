import type { BackendAction } from '@core/records/backend';
import type { CurrentBill } from '@core/records/billing';
import type { ApiErrorCardData } from '@shared/error-card/api-error-card-data';

/** What the card shows in place of a bill; "hide" takes the card away. The answer says so in one of two forms. */
export function noDataOf(answer: CurrentBill | undefined): ApiErrorCardData | undefined {
  const { data, config, noData, error } = answer ?? {};
  if (data?.noData) {
    const type = data.noData.value ?? '';
    return { type, title: config?.title, message: config?.message, ...convergentButton(type, config?.actions) };
  }
  if (!noData) return undefined;
  const type = noData.value ?? '';
  const title = { value: error?.title, show: true };
  return { type, title, message: error?.message, ...convergentButton(type, error?.actions) };
}

function convergentButton(type: string, actions: { convergent?: BackendAction | null } | null | undefined) {
  if (type !== 'is_convergent') return {};
  const { show, label: name } = actions?.convergent ?? {};
  return { comprarBtn: { show, name } };
}

/** The fields of the bill as the back end ordered them; the amount and the notice have places of their own. */
export function rowsOf(bill: CurrentBill | undefined) {
  const { alert: _alert, dueAmount: _dueAmount, ...fields } = bill?.data ?? {};
  return Object.entries(fields)
    .filter(([, field]) => field?.show)
    .map(([name, field]) => ({
      label: field?.label,
      text: field?.formattedValue,
      isOverdue: name === 'dueDate' && bill?.data?.isDelinquent?.value === true,
    }));
}
