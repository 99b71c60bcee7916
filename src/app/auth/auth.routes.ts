import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { LoginMethodsComponent } from './login-methods/login-methods.component';

const userPage = () => import('./login/login.component').then((m) => m.LoginComponent);
const passwordPage = () => import('./login-password/login-password.component').then((m) => m.LoginPasswordComponent);

const start = RouteNames.loginMethod;
const { login, loginEmailPass, deeplinkLogin } = RouteNames;

/** The pages for signed-out users. The first of them comes with the app, so that it can be used at once. */
export const AuthRoutes: Routes = [
  { path: start, component: LoginMethodsComponent },
  { path: `${start}/${login}`, loadComponent: userPage },
  { path: `${start}/${loginEmailPass}`, loadComponent: passwordPage },
  { path: `${start}/${login}/${loginEmailPass}`, loadComponent: passwordPage },
  { path: deeplinkLogin, loadComponent: userPage },
  { path: `${deeplinkLogin}/${loginEmailPass}`, loadComponent: passwordPage },
];
