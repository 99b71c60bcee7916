import { isHEFlow, isHEReturnTaken, leftForHeAt } from '../storage/stored-keys';

/** Milliseconds after which nobody comes back from the host any more. */
const LONGEST_WAY = 5 * 60_000;

/** To be called when the app is left for the header-enrichment host, whose answer comes back in an address. */
export function expectHeReturn(): void {
  isHEFlow.set('true');
  isHEReturnTaken.remove();
  leftForHeAt.set(String(Date.now()));
}

/**
 * Whether an answer in the address is the one that this tab went out for. Each start lets one in: a link with
 * somebody else's code must not sign anybody in.
 */
export function takeHeReturn(): boolean {
  const isOurs = !isHEReturnTaken.get() && Date.now() - Number(leftForHeAt.get() ?? 0) < LONGEST_WAY;
  if (isOurs) refuseHeReturn();
  return isOurs;
}

/** Nobody waits for an answer any more, in whichever tab. */
export function refuseHeReturn(): void {
  leftForHeAt.remove();
  if (isHEFlow.get()) isHEReturnTaken.set('true');
}
