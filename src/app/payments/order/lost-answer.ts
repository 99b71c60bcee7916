/**
 * No answer came: the connection broke, or a gateway on the way got none itself. That is no refusal. What was sent
 * may have been carried out, so money may have moved.
 */
export function isLostAnswer(failure: unknown): boolean {
  const status = (failure as { status?: number } | undefined)?.status;
  return status === 0 || status === 502 || status === 504;
}
