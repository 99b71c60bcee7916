/**
 * The back end looked at what was sent, and did not do it. After any other failure (no connection, a fault on its
 * side or on the way) it may have been carried out: money may have moved.
 */
export function isRefusal(failure: unknown): boolean {
  const { status = 0 } = (failure as { status?: number } | undefined) ?? {};
  const timedOut = status === 408;
  return status >= 400 && status < 500 && !timedOut;
}
