import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { pageNameOf } from '../names/page-name';

/**
 * Returns the name of the page that contains the calling component. Another page may be open when the component is
 * created.
 */
export function ownPageName(): string {
  const words = inject(ActivatedRoute, { optional: true })?.snapshot.pathFromRoot.flatMap(({ url }) => url);
  // A component that lies over the pages belongs to none of them, and gets the name of the open page.
  return words?.at(-1)?.path ?? pageNameOf(inject(Router).url);
}
