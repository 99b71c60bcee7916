import type { Routes } from '@angular/router';

/** Pages that open inside a tab, the same below every one. A page is a row, and loads when it is opened. */
export const TabChildRoutes: Routes = [];
