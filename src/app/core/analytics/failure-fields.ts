import { PROFILE_JOURNEY } from './journeys';
import type { Properties } from './track-records';

/** Fields of a failed request, or of any other thrown value, that analytics events contain. */
interface Failure {
  status?: number | null;
  statusCode?: number;
  statusText?: string;
  message?: string;
  error?: { message?: string } | null;
}

export function getErrorSegmentObject(failure: unknown, invoiceId?: string): Properties {
  const { status, statusCode, statusText, error, message }: Failure = failure ?? {};
  return {
    error_id: status ?? (statusCode || ''),
    error_type: statusText || 'error',
    error_message: error?.message || message || '',
    ...(invoiceId && { invoice_id: invoiceId }),
  };
}

/** Returns the properties of the analytics event which reports that a change of the profile has failed. */
export function profileErrorSegment(failure: unknown): Properties {
  const { status, message, statusText }: Failure = failure ?? {};
  return { ...PROFILE_JOURNEY, error_id: status, error_message: message, error_type: statusText };
}

/** Returns the id, message and type of an error as the back end sent them. They are undefined if it sent none. */
export function refusalSegment(failure: unknown): Properties {
  const { id, message, type } = (failure as { error?: Record<string, unknown> | null }).error ?? {};
  return { error_id: id, error_message: message, error_type: type };
}

/**
 * Returns the property `event_type` of analytics events about a widget without data. `noData` is the back end's reason
 * for the missing data.
 */
export function getEventTypeValue(noData: string | null | undefined): 'Unauthorised User' | 'No Data' | '' {
  if (noData === 'no_access') return 'Unauthorised User';
  return noData === 'empty' || noData === 'hide' ? 'No Data' : '';
}
