import { tokenLocalRequestTime, tokenServerRequestTime } from './stored-keys';

const HOUR = 60 * 60_000;
/** `tokenServerRequestTime` is this many milliseconds earlier than the time at which the token was issued. */
const MARGIN = 300_000;

/**
 * Returns the present time by the back end's clock, in milliseconds since 1970, because the user may set the phone's
 * clock by days. The last token shows how far the phone's clock is off. A difference of less than an hour is ignored: it
 * may only be the age of the token.
 */
export function backEndTime(): number {
  const issued = Number(tokenServerRequestTime.get()) + MARGIN;
  const arrived = Number(tokenLocalRequestTime.get());
  const difference = arrived && issued > MARGIN ? issued - arrived : 0;
  return Date.now() + (Math.abs(difference) > HOUR ? difference : 0);
}
