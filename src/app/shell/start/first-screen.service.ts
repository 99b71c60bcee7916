import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

/** Whatever the first screen does not need waits until it can be used. */
@Injectable({ providedIn: 'root' })
export class FirstScreen {
  readonly open: Promise<unknown> = firstValueFrom(
    inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd)),
  );
  readonly usable: Promise<void> = this.open.then(browserIsIdle);
}

function browserIsIdle(): Promise<void> {
  return new Promise((resolve) => {
    // Not every browser tells when it is idle.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 });
    else setTimeout(resolve, 500);
  });
}
