import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { WelcomeComponent } from './welcome/welcome.component';

export const TopLevelRoutes: Routes = [
  { path: RouteNames.loginMethod, component: WelcomeComponent },
  { path: '**', redirectTo: RouteNames.loginMethod },
];
