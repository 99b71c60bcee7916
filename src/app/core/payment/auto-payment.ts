import type { EnrollmentDetail } from './payment';
import type { BackendAction, BackendResponse, BackendValue } from '../records/backend';
import type { NoData } from '../records/consumption';

/** Back end's answer about the card that pays the bills of an account automatically. */
export type AutoPayment = BackendResponse<
  Partial<
    Record<
      | 'accountNumber'
      | 'cardType'
      | 'maskedCreditCardNumber'
      | 'expirationDate'
      | 'enrollmentId'
      | 'customerName'
      | 'email',
      BackendValue<string> | null
    >
  > & { noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    message?: string | null;
    /** Some back ends say here, instead of in the answer's own `data`, that no card pays the bills. */
    data?: { noData?: NoData | null } | null;
    actions?: Partial<
      Record<'addEnrollment' | 'editEnrollment' | 'delete' | 'login' | 'convergent', BackendAction | null>
    > | null;
  }
> & {
  /** Code of the answer: 404 means that no card pays the account's bills automatically. */
  code?: number | string | null;
};

export const isEnrolled = ({ data }: AutoPayment): boolean =>
  Boolean(data?.enrollmentId || data?.maskedCreditCardNumber);

export type EnrollmentDetails = EnrollmentDetail & { amount?: number | string | null };
