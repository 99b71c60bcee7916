/*
 * Builds three route tables from a shared set of page definitions. A page without a guard is a
 * loader function, while a guarded one is an object with `canActivate` and `loadComponent` that is
 * spread into each of its routes. This way, one page can serve several paths, and the path and the
 * title stay with the route. The guards come from `opensWith`, which ties a page to the hand-over
 * it is opened with.
 */
import type { Routes } from '@angular/router';
import { type SteppedFlow, hasStep, paymentStepRoute, stepsOfFlow } from '@core/names/payment-steps';
import { RouteNames, SignInPages } from '@core/names/routes';
import { passwordPage } from '@core/session/password-flow';
import {
  codePageHandOver,
  createPasswordHandOver,
  emailVerificationHandOver,
  linkSentHandOver,
  loginHandOver,
  resetPhonePasswordHandOver,
} from '@core/ui/hand-overs';
import { opensWith } from '@core/ui/page-entry';
import { PageTitles } from '@core/ui/page-titles';
import { LoginMethodsComponent } from './login-methods/login-methods.component';

/**
 * Passed to the guards by shorthand, so the constant must keep the name of the option. Guards that
 * need another target, or none, don't use it.
 */
const otherwise = SignInPages.userName;

/**
 * The import runs only when a route needs the page, which keeps its code out of the first
 * download. `then` picks the class, because the module exports it by name.
 */
const userPage = () => import('./login/login.component').then((m) => m.LoginComponent);
/**
 * Serves three paths: directly below `start`, below the login page, and below the deep link to the
 * login.
 */
const typedPasswordPage = () =>
  import('./login-password/login-password.component').then((m) => m.LoginPasswordComponent);

const phonePage = () => import('./phone-login/phone-login.component').then((m) => m.PhoneLoginComponent);
/**
 * Has no title, and neither do the routes that spread it. The route for
 * `confirm_phone_registration` sets `canActivate` after the spread, because the later key wins:
 * placed before it, its guard with `otherwise` would be lost.
 */
const codePage = {
  canActivate: [opensWith(codePageHandOver)],
  // Angular calls this only after the guard has let the navigation pass, so a refused visit
  // doesn't load the page.
  loadComponent: () =>
    import('./mobile-verification/mobile-verification.component').then((m) => m.MobileVerificationComponent),
};

const signupPage = () => import('./signup/signup.component').then((m) => m.SignupComponent);
/**
 * Used below both the login and the signup, with the same title in both places.
 */
const mailPage = {
  canActivate: [opensWith(emailVerificationHandOver, { otherwise })],
  loadComponent: () =>
    import('./email-verification/email-verification.component').then((m) => m.EmailVerificationComponent),
};

/**
 * A plain loader, so its route has no guard here, unlike the reset by phone below.
 */
const mailResetPage = () => import('./reset-password/reset-password.component').then((m) => m.ResetPasswordComponent);
/**
 * Uses `passwordPage` instead of the shared `otherwise`.
 */
const phoneResetPage = {
  canActivate: [opensWith(resetPhonePasswordHandOver, { otherwise: passwordPage })],
  loadComponent: () =>
    import('./phone-reset-password/phone-reset-password.component').then((m) => m.PhoneResetPasswordComponent),
};
const newPasswordPage = {
  canActivate: [opensWith(createPasswordHandOver)],
  loadComponent: () => import('./create-password/create-password.component').then((m) => m.CreatePasswordComponent),
};

const captchaPage = {
  canActivate: [opensWith(loginHandOver)],
  loadComponent: () =>
    import('./passwordless-captcha/passwordless-captcha.component').then((m) => m.PasswordlessCaptchaComponent),
};
/**
 * Reached by two paths, one below the login and one at the top level, which share this guard.
 */
const linkSentPage = {
  canActivate: [opensWith(linkSentHandOver, { otherwise })],
  loadComponent: () =>
    import('./review-email-phone/review-email-phone.component').then((m) => m.ReviewEmailPhoneComponent),
};
const landingPage = () => import('./landing/landing.component').then((m) => m.LandingComponent);
/**
 * Serves the `factura` route in `SessionAuthRoutes`, which adds `isFromDashboard` as route data,
 * and the routes in `HeLoginRoutes`, which carry no data.
 */
const heLoginPage = () => import('./he-login/he-login.component').then((m) => m.HeLoginComponent);

const biometricsPage = () =>
  import('./biometrics-activate/biometrics-activate.component').then((m) => m.BiometricsActivateComponent);

/**
 * Paths are written out in full instead of being nested as children. A route without children
 * matches only if it uses up the whole address, so the route for `start` alone doesn't catch the
 * longer paths that begin with it.
 */
const start = RouteNames.loginMethod;
/**
 * These names become segments of the paths below, so they must not begin with a slash: Angular
 * rejects such a path. Code that navigates puts the slash in front itself.
 */
const { login, loginEmailPass, phoneLogin, phoneVerification, mfaVerification, signup } = RouteNames;
const { confirm_phone_registration, deeplinkLogin, deeplinkPhoneLogin, emailVerification } = RouteNames;
const { createPassword, passwordlessCaptcha, resetPassword, resetPhonePassword, reviewEmailPhone } = RouteNames;

/**
 * Pages for signed-out users. The page with the sign-in methods is loaded together with the app, so that it can be used
 * at once.
 */
export const AuthRoutes: Routes = [
  { path: start, title: PageTitles.loginMethod, component: LoginMethodsComponent },
  { path: `${start}/${login}`, title: PageTitles.login, loadComponent: userPage },
  { path: `${start}/${loginEmailPass}`, title: PageTitles.login, loadComponent: typedPasswordPage },
  { path: `${start}/${login}/${loginEmailPass}`, title: PageTitles.login, loadComponent: typedPasswordPage },
  { path: `${start}/${login}/${mfaVerification}`, ...codePage },
  { path: `${start}/${phoneLogin}`, title: PageTitles.phoneLogin, loadComponent: phonePage },
  { path: `${start}/${phoneLogin}/${phoneVerification}`, ...codePage },
  { path: `${start}/${login}/${emailVerification}`, title: PageTitles.resetPassword, ...mailPage },
  { path: `${start}/${login}/${passwordlessCaptcha}`, title: PageTitles.login, ...captchaPage },
  { path: `${start}/${login}/${reviewEmailPhone}`, ...linkSentPage },
  { path: reviewEmailPhone, ...linkSentPage },
  { path: `${start}/${login}/${createPassword}`, title: PageTitles.createPassword, ...newPasswordPage },
  { path: resetPassword, title: PageTitles.resetPassword, loadComponent: mailResetPage },
  { path: resetPhonePassword, title: PageTitles.resetPassword, ...phoneResetPage },
  { path: signup, title: PageTitles.signup, loadComponent: signupPage },
  { path: `${signup}/${emailVerification}`, title: PageTitles.resetPassword, ...mailPage },
  { path: `${signup}/${mfaVerification}`, ...codePage },
  {
    path: `${signup}/${confirm_phone_registration}`,
    ...codePage,
    canActivate: [opensWith(codePageHandOver, { otherwise })],
  },
  { path: deeplinkPhoneLogin, title: PageTitles.phoneLogin, loadComponent: phonePage },
  { path: deeplinkLogin, title: PageTitles.login, loadComponent: userPage },
  { path: `${deeplinkLogin}/${loginEmailPass}`, title: PageTitles.login, loadComponent: typedPasswordPage },
];

/** Pages around the sign-in that only open during a session, such as the offer to unlock the app with a fingerprint. */
export const SessionAuthRoutes: Routes = [
  { path: 'landing', loadComponent: landingPage },
  { path: RouteNames.biometrics_verification, loadComponent: biometricsPage },
  { path: `${RouteNames.addServices}/${phoneVerification}`, ...codePage },
  {
    path: paymentStepRoute('factura', 'heLogin'),
    title: PageTitles.login,
    loadComponent: heLoginPage,
    data: { isFromDashboard: true },
  },
];

/**
 * Routes of the page that asks for the password during a payment. Each payment flow that may need a password has one,
 * below a tab or the purchases page.
 */
export const HeLoginRoutes: Routes = (Object.keys(stepsOfFlow) as SteppedFlow[])
  .filter((flow) => hasStep(flow, 'heLogin'))
  .map((flow) => ({ path: paymentStepRoute(flow, 'heLogin'), title: PageTitles.login, loadComponent: heLoginPage }));
