import type { Routes } from '@angular/router';
import { type SteppedFlow, hasStep, paymentStepRoute, stepsOfFlow } from '@core/names/payment-steps';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';
import { LoginMethodsComponent } from './login-methods/login-methods.component';

const userPage = () => import('./login/login.component').then((m) => m.LoginComponent);
const passwordPage = () => import('./login-password/login-password.component').then((m) => m.LoginPasswordComponent);

const phonePage = () => import('./phone-login/phone-login.component').then((m) => m.PhoneLoginComponent);
const codePage = () =>
  import('./mobile-verification/mobile-verification.component').then((m) => m.MobileVerificationComponent);

const signupPage = () => import('./signup/signup.component').then((m) => m.SignupComponent);
const mailPage = () =>
  import('./email-verification/email-verification.component').then((m) => m.EmailVerificationComponent);

const mailResetPage = () => import('./reset-password/reset-password.component').then((m) => m.ResetPasswordComponent);
const phoneResetPage = () =>
  import('./phone-reset-password/phone-reset-password.component').then((m) => m.PhoneResetPasswordComponent);
const newPasswordPage = () =>
  import('./create-password/create-password.component').then((m) => m.CreatePasswordComponent);

const captchaPage = () =>
  import('./passwordless-captcha/passwordless-captcha.component').then((m) => m.PasswordlessCaptchaComponent);
const linkSentPage = () =>
  import('./review-email-phone/review-email-phone.component').then((m) => m.ReviewEmailPhoneComponent);
const landingPage = () => import('./landing/landing.component').then((m) => m.LandingComponent);
const heLoginPage = () => import('./he-login/he-login.component').then((m) => m.HeLoginComponent);

const biometricsPage = () =>
  import('./biometrics-activate/biometrics-activate.component').then((m) => m.BiometricsActivateComponent);

const start = RouteNames.loginMethod;
const { login, loginEmailPass, phoneLogin, phoneVerification, mfaVerification, signup } = RouteNames;
const { confirm_phone_registration, deeplinkLogin, deeplinkPhoneLogin, emailVerification } = RouteNames;
const { createPassword, passwordlessCaptcha, resetPassword, resetPhonePassword, reviewEmailPhone } = RouteNames;

/** The pages for signed-out users. The first of them comes with the app, so that it can be used at once. */
export const AuthRoutes: Routes = [
  { path: start, title: PageTitles.loginMethod, component: LoginMethodsComponent },
  { path: `${start}/${login}`, title: PageTitles.login, loadComponent: userPage },
  { path: `${start}/${loginEmailPass}`, title: PageTitles.login, loadComponent: passwordPage },
  { path: `${start}/${login}/${loginEmailPass}`, title: PageTitles.login, loadComponent: passwordPage },
  { path: `${start}/${login}/${mfaVerification}`, loadComponent: codePage },
  { path: `${start}/${phoneLogin}`, title: PageTitles.phoneLogin, loadComponent: phonePage },
  { path: `${start}/${phoneLogin}/${phoneVerification}`, loadComponent: codePage },
  { path: `${start}/${login}/${emailVerification}`, title: PageTitles.resetPassword, loadComponent: mailPage },
  { path: `${start}/${login}/${passwordlessCaptcha}`, title: PageTitles.login, loadComponent: captchaPage },
  { path: `${start}/${login}/${reviewEmailPhone}`, loadComponent: linkSentPage },
  { path: reviewEmailPhone, loadComponent: linkSentPage },
  { path: `${start}/${login}/${createPassword}`, title: PageTitles.createPassword, loadComponent: newPasswordPage },
  { path: resetPassword, title: PageTitles.resetPassword, loadComponent: mailResetPage },
  { path: resetPhonePassword, title: PageTitles.resetPassword, loadComponent: phoneResetPage },
  { path: signup, title: PageTitles.signup, loadComponent: signupPage },
  { path: `${signup}/${emailVerification}`, title: PageTitles.resetPassword, loadComponent: mailPage },
  { path: `${signup}/${mfaVerification}`, loadComponent: codePage },
  { path: `${signup}/${confirm_phone_registration}`, loadComponent: codePage },
  { path: deeplinkPhoneLogin, title: PageTitles.phoneLogin, loadComponent: phonePage },
  { path: deeplinkLogin, title: PageTitles.login, loadComponent: userPage },
  { path: `${deeplinkLogin}/${loginEmailPass}`, title: PageTitles.login, loadComponent: passwordPage },
];

/** Pages around the sign-in that need a session. */
export const SessionAuthRoutes: Routes = [
  { path: 'landing', loadComponent: landingPage },
  { path: RouteNames.biometrics_verification, loadComponent: biometricsPage },
  { path: `${RouteNames.addServices}/${phoneVerification}`, loadComponent: codePage },
  {
    path: paymentStepRoute('factura', 'heLogin'),
    title: PageTitles.login,
    loadComponent: heLoginPage,
    data: { isFromDashboard: true },
  },
];

/** The same page below a tab or the purchases page, for every payment that may ask for a password. */
export const HeLoginRoutes: Routes = (Object.keys(stepsOfFlow) as SteppedFlow[])
  .filter((flow) => hasStep(flow, 'heLogin'))
  .map((flow) => ({ path: paymentStepRoute(flow, 'heLogin'), title: PageTitles.login, loadComponent: heLoginPage }));
