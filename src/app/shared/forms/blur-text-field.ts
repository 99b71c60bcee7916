/**
 * Takes the focus off a text field before an alert or the loading overlay opens, which also hides the keyboard of a
 * phone. Otherwise the field would get the focus back when the alert or overlay closes, and a field that is entered
 * again hides its error.
 */
export function blurTextField(): void {
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur();
}
