import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { injectLater } from '@core/inject-later';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import { takeHeReturn } from '@core/session/he-return';
import { isInPasswordFlow } from '@core/session/password-flow';
import { TokensService } from '@core/session/tokens.service';
import { idToken } from '@core/storage/stored-keys';

/** Their work is done on Auth0's own page, where there is one. */
const replacedPaths = ['/registro', '/ingresar/correo', '/ingresar/telefono', '/phone-login', '/login'];
const verificationPaths = ['/ingresar/telefono/verificacion', '/ingresar/correo/verificacion'];

/** There, a signed-in user changes the own password. */
const ownPasswordPaths = [`/${RouteNames.resetPassword}`, `/${RouteNames.resetPhonePassword}`];

/** The sign-in pages are for who is signed out; one of them also takes the return from header enrichment. */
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
  if ((code || error) && takeHeReturn()) {
    void headerEnrichment().then((service) => service.handleReturn(code));
    // Without the code in the address.
    return signInMethods;
  }

  // The choice of a way in is no part of entering a password.
  const entersPassword = isInPasswordFlow() && asked !== SignInPages.methods;
  if (idToken.get() && !entersPassword) {
    return (isAuth0Country && ownPasswordPaths.includes(asked)) || dashboard;
  }

  const isMfa = route.routeConfig?.path?.includes(RouteNames.mfaVerification);
  const isReplaced = isUnder(replacedPaths, asked) && !isUnder(verificationPaths, asked) && !isMfa;
  // Who is signed in without a password makes one on our own page.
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
