interface FailureBody {
  message?: unknown;
  error?: { message?: unknown };
}

/**
 * Returns the message to show for a failure: that of the back end or, if it sent none, `fallback`. The fallback is a
 * translation key, so the result must be passed through the translation, which leaves other texts as they are. Messages
 * of the HTTP client and its parser are never shown; they only go to analytics.
 */
export function failureText(failure: unknown, fallback = 'ERROR_MESSAGES.DEFAULT_ERROR_MSG'): string {
  const body = (failure as { error?: FailureBody | null } | null | undefined)?.error;
  const texts = [body, body?.error].map((source) => (source instanceof Error ? undefined : source?.message));
  return texts.find((text): text is string => typeof text === 'string' && text !== '') ?? fallback;
}
