import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, merge } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';
import { PageParts } from '@core/ui/page-parts';

/**
 * Hides pictures that couldn't be loaded, and loads them again once the connection is back. Browsers don't do that by
 * themselves.
 */
@Injectable({ providedIn: 'root' })
export class MissingPictures {
  private readonly network = inject(NetworkInfo);
  private readonly isWaiting = toObservable(inject(PageParts).isWaitingForConnection);

  begin(): void {
    // Listen in the capture phase, because the events `error` and `load` of pictures don't bubble.
    for (const end of ['error', 'load']) document.addEventListener(end, mark, true);
    fetchMissing();
    // Load the pictures of the offline messages now, because they can't be fetched once the connection is lost.
    for (const name of ['alert/warning', 'alert/web-warning', 'offline_icon'])
      new Image().src = `assets/imgs/${name}.svg`;
    merge(this.network.changes, this.isWaiting.pipe(filter((isWaiting) => !isWaiting)))
      .pipe(filter(() => this.network.isOnline()))
      .subscribe(fetchMissing);
  }
}

function mark({ target, type }: Event): void {
  if (target instanceof HTMLImageElement) target.toggleAttribute('data-missing', type === 'error');
}

function fetchMissing(): void {
  for (const picture of document.images) {
    if (picture.complete && !picture.naturalWidth) picture.src = picture.src;
  }
}
