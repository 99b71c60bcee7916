const HIDDEN = 'page-is-hidden';
/** Name of the event that the document emits when the page is visible again. */
export const PAGE_SHOWN = 'page_shown';

/**
 * Hides or shows the whole page. A clip path is used because a transition could delay the effect of most other styles.
 */
export function hidePage(isHidden: boolean): void {
  document.body.style.clipPath = isHidden ? 'inset(100%)' : '';
  document.documentElement.classList.toggle(HIDDEN, isHidden);
  if (!isHidden) document.dispatchEvent(new Event(PAGE_SHOWN));
}

/**
 * Tells whether the user can see the page: it isn't behind another browser tab or app, nor hidden while the phone asks
 * the user to identify themselves.
 */
export const isPageVisible = (): boolean => !document.hidden && !document.documentElement.classList.contains(HIDDEN);
