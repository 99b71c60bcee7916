/*
 * Lists the addresses of the security and privacy pages in two separate groups, so that the code
 * that uses them can treat the password page differently. Each page's code is loaded when its
 * route is first opened.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';

/**
 * A function, so that the import starts on navigation and not when the routes are read.
 */
const changePasswordPage = () => import('./change-password.component').then((m) => m.ChangePasswordComponent);

/**
 * Route of the page that changes the password. It is separate from the other routes, because only users with a password
 * may open it.
 */
export const PasswordRoutes: Routes = [
  {
    path: `${RouteNames.seguridad}/${RouteNames.changePassword}`,
    title: PageTitles.changePassword,
    loadComponent: changePasswordPage,
  },
];

export const SecurityRoutes: Routes = [
  {
    path: RouteNames.seguridad,
    title: PageTitles.seguridad,
    loadComponent: () => import('./security.component').then((m) => m.SecurityComponent),
  },
  {
    path: `${RouteNames.seguridad}/${RouteNames.globalLogout}`,
    title: PageTitles.globalLogout,
    loadComponent: () => import('./global-logout.component').then((m) => m.GlobalLogoutComponent),
  },
  {
    path: `${RouteNames.seguridad}/${RouteNames.biometricSecurity}`,
    // This route sets no title. The page chooses its own heading from the kind of biometrics it
    // finds on the device.
    loadComponent: () => import('./biometrics-security.component').then((m) => m.BiometricsSecurityComponent),
  },
  {
    path: RouteNames.privacidad,
    title: PageTitles.privacidad,
    loadComponent: () => import('./privacy.component').then((m) => m.PrivacyComponent),
  },
];
