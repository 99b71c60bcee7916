import { tokenExpiry, tokenLocalRequestTime, tokenServerRequestTime } from './stored-keys';

const HOUR = 60 * 60_000;
/** `tokenServerRequestTime` is this many milliseconds earlier than the time at which the token was issued. */
const MARGIN = 300_000;

/**
 * Returns the present time by the back end's clock, in milliseconds since 1970, because the user may set the phone's
 * clock by days. The last token shows how far the phone's clock is off. A difference of less than an hour is ignored: it
 * may only be the age of the token. If `isBackEndTimeKnown` is false, the result is the time of the phone's clock.
 */
export function backEndTime(): number {
  const issued = Number(tokenServerRequestTime.get()) + MARGIN;
  const arrived = Number(tokenLocalRequestTime.get());
  const difference = arrived && issued > MARGIN ? issued - arrived : 0;
  return Date.now() + (Math.abs(difference) > HOUR && isBackEndTimeKnown() ? difference : 0);
}

/**
 * Whether the last token still shows how far the phone's clock is off. If the token seems to be older than its lifetime,
 * or to come from the future, the user may have set the clock since. The next token then tells the time again.
 */
export function isBackEndTimeKnown(): boolean {
  const arrived = Number(tokenLocalRequestTime.get());
  const lifetime = Number(tokenExpiry.get()) - Number(tokenServerRequestTime.get());
  const age = Date.now() - arrived;
  return !arrived || (age >= 0 && age < lifetime);
}
