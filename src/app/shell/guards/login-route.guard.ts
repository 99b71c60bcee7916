import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { injectLater } from '@core/inject-later';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import { acceptHeReturn } from '@core/session/he-return';
import { isInPasswordFlow } from '@core/session/password-flow';
import { TokensService } from '@core/session/tokens.service';
import { idToken } from '@core/storage/stored-keys';

/** Sign-in pages that Auth0's own page replaces in countries that use Auth0. */
const replacedPaths = ['/registro', '/ingresar/correo', '/ingresar/telefono', '/phone-login', '/login'];
const verificationPaths = ['/ingresar/telefono/verificacion', '/ingresar/correo/verificacion'];

/** Pages on which signed-in users of Auth0 change their password. */
const ownPasswordPaths = [`/${RouteNames.resetPassword}`, `/${RouteNames.resetPhonePassword}`];

/**
 * Opens the sign-in pages only if nobody is signed in. After header enrichment, the user returns to one of these pages
 * with a code in its address, which this guard passes on.
 */
export const LoginRouteGuard: CanActivateFn = async (route, { url }) => {
  const signInMethods = inject(Router).createUrlTree([RouteNames.loginMethod]);
  const dashboard = inject(Router).createUrlTree([RouteNames.dashboard]);
  const isAuth0Country = inject(TokensService).validateAuth0UnaraCountries();
  const asked = decodedPath(url);
  const headerEnrichment = injectLater(() =>
    import('@core/session/he-user-authentication.service').then((m) => m.HeUserAuthenticationService),
  );
  const auth0 = injectLater(() => import('@core/session/auth0-sign-in.service').then((m) => m.Auth0SignInService));

  const { code, error } = route.queryParams;
  if ((code || error) && acceptHeReturn()) {
    void headerEnrichment().then((service) => service.handleReturn(code));
    // Redirect to the list of sign-in methods, so that the header-enrichment code disappears from the address.
    return signInMethods;
  }

  // Signed-in users may open a sign-in page to create or enter their password, but not the list of sign-in methods.
  const entersPassword = isInPasswordFlow() && asked !== SignInPages.methods;
  if (idToken.get() && !entersPassword) {
    return (isAuth0Country && ownPasswordPaths.includes(asked)) || dashboard;
  }

  const isMfa = route.routeConfig?.path?.includes(RouteNames.mfaVerification);
  const isReplaced = isUnder(replacedPaths, asked) && !isUnder(verificationPaths, asked) && !isMfa;
  // A user who signed in without a password creates one on the app's own page, not on Auth0's.
  const makesPassword = idToken.get() && isUnder(['/registro'], asked);
  if (!isAuth0Country || !isReplaced || makesPassword) return true;
  try {
    await (await auth0()).auth0Login();
    return false;
  } catch {
    return signInMethods;
  }
};

function isUnder(paths: readonly string[], address: string): boolean {
  return paths.some((path) => address.includes(path));
}
