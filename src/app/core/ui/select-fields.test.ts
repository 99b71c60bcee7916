/*
 * Checks in a plain select field that the CSS class moves with the chosen value.
 */
import { expect, test } from 'vitest';
import { setDefaultClassOnSelection } from './select-fields';

test('marks the selected option, and keeps the mark while no option has the value', () => {
  document.body.innerHTML = `<select id="pais"><option value="GT">502</option><option value="PA">507</option></select>`;
  const field = document.querySelector('select') as HTMLSelectElement;
  for (const [value, marked] of [
    ['GT', '502'],
    ['PA', '507'],
    ['XX', '507'],
  ]) {
    // No option has the value "XX", so the browser clears the selection, the function returns
    // early, and the mark stays on "507".
    field.value = value;
    setDefaultClassOnSelection('pais');
    expect([...document.querySelectorAll('.paisSelectedItemClass')].map((option) => option.textContent)).toEqual([
      marked,
    ]);
  }
});
