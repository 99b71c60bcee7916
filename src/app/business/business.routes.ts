import { inject } from '@angular/core';
import { type CanActivateFn, Router, type Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { addGroupHandOver } from '@core/ui/hand-overs';
import { type HandOver, NavigatorService } from '@core/ui/navigator.service';
import { editRoleHandOver } from './hand-overs';

/** After a reload, or by its address, the page has nobody to be about. */
const needs =
  (handOver: HandOver<object>, otherwise: string): CanActivateFn =>
  () =>
    inject(NavigatorService).received(handOver) !== undefined || inject(Router).createUrlTree([otherwise]);

/** Below "/usuarios": who else sees the accounts of their owner. The caller guards them. */
export const BusinessRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadComponent: () => import('./users/users.component').then((m) => m.UsersComponent),
  },
  {
    path: RouteNames.addGroup,
    canActivate: [needs(addGroupHandOver, RouteNames.users)],
    loadComponent: () => import('./add-group/add-group.component').then((m) => m.AddGroupComponent),
  },
  {
    path: RouteNames.details,
    canActivate: [needs(editRoleHandOver, RouteNames.dashboard)],
    loadComponent: () => import('./edit-role/edit-role.component').then((m) => m.EditRoleComponent),
  },
  {
    path: RouteNames.confirmation,
    loadComponent: () => import('./confirmation/confirmation.component').then((m) => m.ConfirmationComponent),
  },
];
