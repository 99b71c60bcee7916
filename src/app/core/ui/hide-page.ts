/** Whether anything of the page can be seen. At once: most styles may change by a transition, which begins with them. */
export function hidePage(isHidden: boolean): void {
  document.body.style.clipPath = isHidden ? 'inset(100%)' : '';
  document.documentElement.classList.toggle('page-is-hidden', isHidden);
}
