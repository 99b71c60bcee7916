import { StepHandOver } from '@core/payment-flow/payment-steps.service';
import type { PaymentSummary } from './summary.service';

/** To the page on which every payment ends: `SummaryService.show` opens it. */
export const summaryHandOver = new StepHandOver<'summary', PaymentSummary>('summary');
