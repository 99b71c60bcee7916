/**
 * Takes the focus off a text field before an overlay opens, which also hides the keyboard of a phone. Otherwise the
 * overlay would return the focus to the field when it closes, and a field that is entered again hides its error.
 */
export function blurTextField(): void {
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
