import type { LoanVerification, loansHandOver } from '@core/payment-flow/hand-overs';
import type { LoanOffer } from '@core/records/loans';

type Loans = Pick<Parameters<typeof loansHandOver.of>[0], 'payment' | 'method' | 'loans'>;

/** Returns the data that the check needs to show and request an offered loan. */
export function loanOf({ payment, method, loans }: Loans, loan: LoanOffer): LoanVerification {
  const { data, config } = loans;
  const actions = config?.actions ?? data?.confirmation?.actions;
  return { by: 'loan', payment, method, loan, confirmation: { ...data?.confirmation, actions } };
}
