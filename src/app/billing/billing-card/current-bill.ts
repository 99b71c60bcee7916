import type { CurrentBill } from '@core/records/billing';

/**
 * Returns the fields of the bill in the order of the back end, except the amount and the message, which are shown
 * elsewhere.
 */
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
