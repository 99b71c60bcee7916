/*
 * Maps the paths of the user management pages to components that are loaded only when needed. The
 * user list opens without any data, whereas the other routes pass `opensWith` the hand-over that
 * their page needs and a route to use otherwise.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { addGroupHandOver } from '@core/ui/hand-overs';
import { opensWith } from '@core/ui/page-entry';
import { confirmationHandOver, editRoleHandOver } from './hand-overs';

/** Routes below "/usuarios", where owners manage who else sees their accounts. The parent route has the guards. */
export const BusinessRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./users/users.component').then((m) => m.UsersComponent),
  },
  {
    path: RouteNames.addGroup,
    canActivate: [opensWith(addGroupHandOver, { otherwise: RouteNames.users })],
    loadComponent: () => import('./add-group/add-group.component').then((m) => m.AddGroupComponent),
  },
  {
    path: RouteNames.details,
    canActivate: [opensWith(editRoleHandOver, { otherwise: RouteNames.dashboard })],
    // `EditRoleComponent` reads its hand-over while its fields are initialized, so the guard has
    // to run before the component is created.
    loadComponent: () => import('./edit-role/edit-role.component').then((m) => m.EditRoleComponent),
  },
  {
    path: RouteNames.confirmation,
    canActivate: [opensWith(confirmationHandOver, { otherwise: RouteNames.users })],
    loadComponent: () => import('./confirmation/confirmation.component').then((m) => m.ConfirmationComponent),
  },
];
