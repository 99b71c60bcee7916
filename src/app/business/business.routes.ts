import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { fromWithin, isHanded } from '@core/ui/from-within';
import { addGroupHandOver } from '@core/ui/hand-overs';
import { editRoleHandOver } from './hand-overs';

/** Below "/usuarios": who else sees the accounts of their owner. The caller guards them. */
export const BusinessRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./users/users.component').then((m) => m.UsersComponent),
  },
  {
    path: RouteNames.addGroup,
    canActivate: [fromWithin(RouteNames.users, isHanded(addGroupHandOver))],
    loadComponent: () => import('./add-group/add-group.component').then((m) => m.AddGroupComponent),
  },
  {
    path: RouteNames.details,
    canActivate: [fromWithin(RouteNames.dashboard, isHanded(editRoleHandOver))],
    loadComponent: () => import('./edit-role/edit-role.component').then((m) => m.EditRoleComponent),
  },
  {
    path: RouteNames.confirmation,
    loadComponent: () => import('./confirmation/confirmation.component').then((m) => m.ConfirmationComponent),
  },
];
