import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { filter, merge } from 'rxjs';
import { NetworkInfo } from '@platform/device-info';
import { PageParts } from '@core/ui/page-parts';

/** The place of a picture that didn't arrive stays empty. It comes with the connection: browsers don't ask again. */
@Injectable({ providedIn: 'root' })
export class MissingPictures {
  private readonly network = inject(NetworkInfo);
  private readonly isWaiting = toObservable(inject(PageParts).isWaiting);

  begin(): void {
    // Neither event bubbles.
    for (const end of ['error', 'load']) document.addEventListener(end, mark, true);
    fetchMissing();
    // Those that stand beside the news of a lost connection couldn't be fetched then.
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
