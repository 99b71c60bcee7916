import { expect, test } from 'vitest';
import { setClassOnSelectionChange, setDefaultClassOnSelection } from './select-fields';

test('the selection class follows the chosen option, and stays for a value that no option has', () => {
  document.body.innerHTML = `<select id="pais"><option value="GT">502</option><option value="PA">507</option></select>`;
  const field = document.querySelector('select') as HTMLSelectElement;
  const marked = () => [...document.querySelectorAll('.paisSelectedItemClass')].map((option) => option.textContent);
  field.addEventListener('change', (event) => setClassOnSelectionChange(event, 'pais'));

  setDefaultClassOnSelection('pais');
  expect(marked()).toEqual(['502']);

  for (const value of ['PA', 'XX']) {
    field.value = value;
    field.dispatchEvent(new Event('change'));
    expect(marked()).toEqual(['507']);
  }
});
