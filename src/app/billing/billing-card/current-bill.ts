import type { CurrentBill } from '@core/records/billing';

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
