import { StepHandOver } from '@core/payment-flow/payment-steps.service';
import type { PaymentSummary } from './summary.service';

/** Opens the summary: see `SummaryService.show`. */
export const summaryHandOver = new StepHandOver<'summary', PaymentSummary>('summary');
