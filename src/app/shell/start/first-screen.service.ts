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
  /** What most customers open next is at hand. */
  readonly nextPages: Promise<void> = this.usable.then(fetchNextPages);
}

/** They come into the browser's cache while the customer reads or types, and run when they are opened. */
async function fetchNextPages(): Promise<void> {
  const scripts = document.querySelector<HTMLMetaElement>('meta[name=next-pages]')?.content.split(' ') ?? [];
  for (const script of scripts.filter(Boolean)) {
    // Who opens the page fetches it again, and tells when that fails.
    await fetch(script)
      .then((answer) => answer.blob())
      .catch(() => undefined);
  }
}

function browserIsIdle(): Promise<void> {
  return new Promise((resolve) => {
    // Not every browser tells when it is idle.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 });
    else setTimeout(resolve, 500);
  });
}
