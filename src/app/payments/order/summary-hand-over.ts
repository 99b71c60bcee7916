import { StepHandOver } from '@core/payment-flow/payment-steps.service';
import type { PaymentSummary } from './summary.service';

/** Data for the summary. `SummaryService.show` opens the summary with it. */
export const summaryHandOver = new StepHandOver<'summary', PaymentSummary>('summary');
