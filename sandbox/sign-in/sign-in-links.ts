/*
 * Lets a user sign in through a link instead of a password. A challenge hands out a captcha, its
 * right answer makes the sandbox send a link, and the token in that link is exchanged for a
 * session at /auth/login/ott. The open captchas live in a set that belongs to one call of
 * signInLinkRoutes, while link tokens are kept by world.linkTokens.
 */
import { randomUUID } from 'node:crypto';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import type { BackEnds } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import { refuse } from '../http/endpoints';
import { CODE } from '../world/messages';

/** Declares the endpoints for sign-in links. The user requests such a link by solving a captcha. */
export function signInLinkRoutes({ openIdentity, world }: BackEnds): void {
  const { country, messages } = world;
  /** Ids of the captchas that nobody has answered yet. Each accepts one answer, right or wrong. */
  const openCaptchas = new Set<string>();

  openIdentity.post('/auth/captcha/challenge', (call): IdentityResponse => {
    call.within('device').requireFields('id');
    requireTrace(call);
    requireWord(call, 'appCountry', country);
    const requestId = randomUUID();
    openCaptchas.add(requestId);
    return success({ requestId, image: drawing(CODE) });
  });

  openIdentity.post('/auth/magic-links', (call): IdentityResponse => {
    const { username } = call.requireFields('username');
    call.within('device').requireFields('id');
    requireTrace(call);
    requireWord(call, 'appCountry', country);
    const link = call.within('magicLink');
    requireWord(link, 'destinationAppCountry', country);
    requireWord(link, 'platform', 'web', 'android', 'ios');
    // The use case has to repeat the platform: "web" goes with "ott_web", and "ios" with
    // "ott_ios". The platform is checked first, so only a known one gets into the expected word.
    requireWord(link, 'destinationAppUseCase', `ott_${link.body['platform']}`);
    const { requestId, answer } = call.within('captcha').requireFields('requestId', 'answer');

    // The deletion must stand first: it uses up the captcha even if the answer is wrong, and
    // returns false for an id that is unknown or already answered. A refusal further down also
    // costs the user the captcha.
    if (!openCaptchas.delete(requestId) || answer !== CODE)
      return unsuccessful('MAGIC-LINK:ERR1', 'La respuesta no es correcta');
    const customer = world.customer(username);
    if (!customer) throw refusal(404, 'MAGIC-LINK:ERR2', 'No encontramos una cuenta con este usuario');
    // The lookup also finds a customer by the number without prefix. For example, 65512101 finds
    // the customer whose phone is 50765512101, but differs from it and is refused.
    if (!username.includes('@') && username !== customer.phone)
      throw refuse(400, '"username" lacks the dialling prefix');
    // Both "android" and "ios" lead to the path that ends in "app".
    const place = link.body['platform'] === 'web' ? 'web' : 'app';
    const path = world.linkTokens.createLink(`/session/platform/${place}`, username, { customer });
    messages.send({
      to: username,
      text: 'Ingresa a Kelda con este enlace',
      link: call.origin + path,
    });
    return success({});
  });

  openIdentity.post('/auth/login/ott', (call): IdentityResponse<SessionTokens> => {
    const { username, ott } = call.requireFields('username', 'ott', 'country');
    requireTrace(call);
    requireWord(call, 'country', country);
    const type = username.includes('@') ? 'email' : 'phone';
    // The trace has to name the kind of username in use, so an address with "phone" is refused.
    requireWord(call.within('trace'), 'creationChannelType', type);
    if (call.body['device'] !== undefined) call.within('device').requireFields('id');
    const session = world.linkTokens.redeem(ott);
    if (!session) throw refusal(401, 'LOGIN:ERR9', 'El enlace ya se usó o venció');
    return success(session);
  });
}

/**
 * Draws a captcha that shows the text, distorted at random. Like other markup for a page, the picture has no namespace.
 * It contains a script that throws an error if a page inserts it as markup.
 */
function drawing(text: string): string {
  // Returns a whole number from -limit to limit: Math.random() - 0.5 lies between -0.5 and 0.5,
  // and doubling it gives the full range.
  const random = (limit: number) => Math.round((Math.random() - 0.5) * 2 * limit);
  const letters = [...text].map((letter, place) => {
    // Letters stand 26 units apart, so six of them start at 20 to 150 and fit the width of 180.
    // The height varies from 32 to 44.
    const [x, y] = [20 + place * 26, 38 + random(6)];
    return `<text x="${x}" y="${y}" transform="rotate(${random(25)} ${x} ${y})">${letter}</text>`;
  });
  // The ends of the strokes lie between 5 and 55, inside the height of 60.
  const lines = [1, 2, 3].map(() => `<path d="M0 ${30 + random(25)} L180 ${30 + random(25)}" stroke="#777"/>`);
  // The message is in single quotes because the script goes into an attribute delimited by double
  // quotes.
  const script = `throw new Error('The picture of the captcha ran a script')`;
  return `<svg width="180" height="60" viewBox="0 0 180 60" font-family="monospace" font-size="30"><rect width="180" height="60" fill="#eee"/>${lines.join('')}${letters.join('')}
<animate attributeName="opacity" from="1" to="1" dur="1s" onbegin="${script}"/></svg>`;
}
