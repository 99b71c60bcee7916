import type { CanActivateFn, Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitles } from '@core/ui/page-titles';
import { AccountsRoutes } from '../accounts/accounts.routes';
import { AuthRoutes, SessionAuthRoutes } from '../auth/auth.routes';
import { SignUpDocumentRoutes } from '../identity/sign-up.routes';
import { NotificationsRoutes } from '../profile/notifications/notifications.routes';
import { PasswordRoutes, SecurityRoutes } from '../profile/security/security.routes';
import { LoggedInGuard } from './guards/logged-in.guard';
import { LoginRouteGuard } from './guards/login-route.guard';
import { PasswordPageGuard } from './guards/password-page.guard';
import { ProfileAccessGuard } from './guards/profile-access.guard';

/** Adds a guard to each of the routes. It runs before the guards that a route already has. */
const guardedBy = (guard: CanActivateFn, pages: Routes): Routes =>
  pages.map((page) => ({ ...page, canActivate: [guard, ...(page.canActivate ?? [])] }));

export const TopLevelRoutes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: RouteNames.dashboard },
  ...guardedBy(LoginRouteGuard, AuthRoutes),
  ...guardedBy(LoggedInGuard, SessionAuthRoutes),
  ...SignUpDocumentRoutes,
  ...AccountsRoutes.map((page) => ({ canActivate: [LoggedInGuard], ...page })),
  {
    path: RouteNames.profile,
    title: PageTitles.profile,
    canActivate: [LoggedInGuard, ProfileAccessGuard],
    loadChildren: () => import('./profile-pages.routes').then((m) => m.profilePages),
  },
  ...[...SecurityRoutes, ...NotificationsRoutes].map((page) => ({ canActivate: [LoggedInGuard], ...page })),
  ...PasswordRoutes.map((page) => ({ canActivate: [LoggedInGuard, ProfileAccessGuard, PasswordPageGuard], ...page })),
  {
    path: RouteNames.users,
    title: PageTitles.users,
    canActivate: [LoggedInGuard],
    loadChildren: () => import('../business/business.routes').then((m) => m.BusinessRoutes),
  },
  // The routes of the tabs must come after all pages that have a path, because the router tries an empty path for every
  // address.
  {
    path: '',
    canActivateChild: [LoggedInGuard],
    loadChildren: () => import('./tabs/tabs.routes').then((m) => m.tabsRoutes),
  },
  { path: '**', redirectTo: RouteNames.loginMethod },
];
