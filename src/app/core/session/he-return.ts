import { isHEFlow, isHEReturnTaken } from '../storage/stored-keys';

/** To be called when the app is left for the header-enrichment host, whose answer comes back in an address. */
export function expectHeReturn(): void {
  isHEFlow.set('true');
  isHEReturnTaken.remove();
}

/**
 * Whether an answer in the address is the one that the app went out for. Each start lets one in: a link with
 * somebody else's code must not sign anybody in.
 */
export function takeHeReturn(): boolean {
  if (isHEFlow.get() !== 'true' || isHEReturnTaken.get()) return false;
  isHEReturnTaken.set('true');
  return true;
}
