import { inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { pageNameOf } from '../names/page-name';

/**
 * Returns the name of the page that contains the calling component. The name comes from the component's own route,
 * because the router may already show another page when the component is created.
 */
export function ownPageName(): string {
  const words = inject(ActivatedRoute, { optional: true })?.snapshot.pathFromRoot.flatMap(({ url }) => url);
  // A component outside all pages has no route of its own, so it gets the name of the open page.
  return words?.at(-1)?.path ?? pageNameOf(inject(Router).url);
}
