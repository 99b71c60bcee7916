import { isHEFlow, isHEReturnTaken, leftForHeAt } from '../storage/stored-keys';

/** Milliseconds within which the header-enrichment host must send the user back. Later answers are refused. */
const RETURN_TIME_LIMIT = 5 * 60_000;

/**
 * Records that this browser tab opens the page of the header-enrichment host, which sends the user back with a code in
 * the address.
 */
export function expectHeReturn(): void {
  isHEFlow.set('true');
  isHEReturnTaken.remove();
  leftForHeAt.set(String(Date.now()));
}

/**
 * Tells whether this browser tab has sent the user to the header-enrichment host, and still expects them back. Accepts
 * a single return, so that a link with somebody else's code can't sign anybody in.
 */
export function acceptHeReturn(): boolean {
  const isOurs = !isHEReturnTaken.get() && Date.now() - Number(leftForHeAt.get() ?? 0) < RETURN_TIME_LIMIT;
  if (isOurs) refuseHeReturn();
  return isOurs;
}

/** Makes all browser tabs refuse further answers from the header-enrichment host. */
export function refuseHeReturn(): void {
  leftForHeAt.remove();
  if (isHEFlow.get()) isHEReturnTaken.set('true');
}
