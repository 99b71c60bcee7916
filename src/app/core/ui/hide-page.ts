const HIDDEN = 'page-is-hidden';
/** An event of the document: the page can be seen again. */
export const PAGE_SHOWN = 'page_shown';

/** Whether anything of the page can be seen. At once: most styles may change by a transition, which begins with them. */
export function hidePage(isHidden: boolean): void {
  document.body.style.clipPath = isHidden ? 'inset(100%)' : '';
  document.documentElement.classList.toggle(HIDDEN, isHidden);
  if (!isHidden) document.dispatchEvent(new Event(PAGE_SHOWN));
}

/** Not behind another tab or another app, nor while a phone asks who holds it. */
export const isPageSeen = (): boolean => !document.hidden && !document.documentElement.classList.contains(HIDDEN);
