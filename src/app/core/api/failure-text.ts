interface FailureBody {
  message?: unknown;
  error?: { message?: unknown };
}

/**
 * The text that a failure shows: the back end's own, else the caller's, else the general one.
 * The last two are translation keys; show the result through the translation, which leaves texts as they are.
 * The HTTP client's own wording, and its parser's, is for analytics alone.
 */
export function failureText(failure: unknown, fallback = 'ERROR_MESSAGES.DEFAULT_ERROR_MSG'): string {
  const body = (failure as { error?: FailureBody | null } | null | undefined)?.error;
  const texts = [body, body?.error].map((told) => (told instanceof Error ? undefined : told?.message));
  return texts.find((text): text is string => typeof text === 'string' && text !== '') ?? fallback;
}
