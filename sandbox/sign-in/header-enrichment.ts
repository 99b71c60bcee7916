/*
 * Gives out proofs of the customer's line, as the code of a redirect or as a hash in a direct
 * answer, for the app to redeem at /auth/login/phone/he.
 */
import type { BackEnds } from '../back-ends/back-ends';
import { refuse } from '../http/endpoints';

export function headerEnrichmentRoutes({ outside, world }: BackEnds): void {
  const authorize =
    '/backend/he/oauth/v2/authorize?client_id&redirect_uri&prompt=none&scope=openid mobileid&response_type=code';
  outside.get(authorize, ({ query, origin }) => {
    const back = new URL(query['redirect_uri'], origin);
    // This check comes before createLineProof, so a refused address gets no proof. A relative
    // address resolves to the origin and passes.
    if (back.origin !== origin) throw refuse(400, 'The redirect address is not registered');
    const proof = world.createLineProof();
    if (proof) back.searchParams.set('code', proof);
    else back.searchParams.set('error', 'login_required');
    return Response.redirect(back, 302);
  });

  const check = () => ({ hash: world.createLineProof() });
  outside.get('/backend/he/norvoid/pub/v2/he', check);
  outside.post('/backend/he/norvoid/pub/v2/he', check);
}
