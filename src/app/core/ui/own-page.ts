import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { pageNameOf } from '../names/page-name';

/** The name of the page that this is a part of. Another page may be in front by the time that the part is made. */
export function ownPageName(): string {
  const words = inject(ActivatedRoute, { optional: true })?.snapshot.pathFromRoot.flatMap(({ url }) => url);
  // What lies over the pages is no part of any.
  return words?.at(-1)?.path ?? pageNameOf(inject(Router).url);
}
