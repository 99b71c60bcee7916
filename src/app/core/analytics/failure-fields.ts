import { PROFILE_JOURNEY } from './journeys';
import type { Properties } from './track-records';

/** What events read of a failure: an HTTP failure, or anything else that was thrown. */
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

/** The same for changes of the profile. */
export function profileErrorSegment(failure: unknown): Properties {
  const { status, message, statusText }: Failure = failure ?? {};
  return { ...PROFILE_JOURNEY, error_id: status, error_message: message, error_type: statusText };
}

/** The same in the back end's own words, where its refusal has them. */
export function refusalSegment(failure: unknown): Properties {
  const { id, message, type } = (failure as { error?: Record<string, unknown> | null }).error ?? {};
  return { error_id: id, error_message: message, error_type: type };
}

/** What an event says of a widget that shows no data. */
export function getEventTypeValue(noData: string | null | undefined): 'Unauthorised User' | 'No Data' | '' {
  if (noData === 'no_access') return 'Unauthorised User';
  return noData === 'empty' || noData === 'hide' ? 'No Data' : '';
}
