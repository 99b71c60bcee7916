/**
 * Before an overlay opens: it gives the focus back to where it was, and a field that is entered anew no longer tells
 * what was found wrong with it. On phones it takes the keyboard away.
 */
export function leaveField(): void {
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
