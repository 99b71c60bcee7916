import { Injectable, inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';

/**
 * Promises that tell how far the start of the app is. Work that the first screen doesn't need waits for one of them.
 */
@Injectable({ providedIn: 'root' })
export class FirstScreen {
  readonly open: Promise<unknown> = firstValueFrom(
    inject(Router).events.pipe(filter((event) => event instanceof NavigationEnd)),
  );
  readonly usable: Promise<void> = this.open.then(browserIsIdle);
  /** Resolves when the browser's cache contains the pages that most users open next. */
  readonly nextPages: Promise<void> = this.usable.then(fetchNextPages);
}

/** Loads the scripts of the next pages into the browser's cache. They run only when their page is opened. */
async function fetchNextPages(): Promise<void> {
  const scripts = document.querySelector<HTMLMetaElement>('meta[name=next-pages]')?.content.split(' ') ?? [];
  for (const script of scripts.filter(Boolean)) {
    // Ignore a failure, because the browser fetches the script again when its page is opened.
    await window.keldaFetch(`./${script}`).catch(() => undefined);
  }
}

function browserIsIdle(): Promise<void> {
  return new Promise((resolve) => {
    // Wait a fixed time in browsers that have no `requestIdleCallback`.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 2000 });
    else setTimeout(resolve, 500);
  });
}
