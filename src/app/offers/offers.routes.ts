import type { Routes } from '@angular/router';

/** Pages that open below a tab or the purchases page. */
export const OffersRoutes: Routes = [];
