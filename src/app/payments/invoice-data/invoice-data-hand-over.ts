import type { BillingDataForm } from '@core/records/cards';
import { HandOver } from '@core/ui/navigator.service';

/** To the page on which the data of the electronic invoice is changed. */
export const invoiceDataHandOver = new HandOver<{
  form: BillingDataForm;
  /** Takes what was accepted; not called when the user gives up. */
  save: (form: BillingDataForm) => void;
}>();
