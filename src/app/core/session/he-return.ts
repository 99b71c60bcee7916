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
 * Tells whether the header-enrichment host sent the user back because this browser tab had opened its page. Each time,
 * only one return is accepted, because a link with somebody else's code must not sign anybody in.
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
