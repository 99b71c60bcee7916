/** Ids and classes by which outside tools find the options of a select field. */

const openRows = 'ion-select-popover ion-item, .select-alert .alert-radio-button';

/** Call it as the list opens: its rows exist a moment later. */
export function setDropDownItemsIds(prefix: string): void {
  setTimeout(() => {
    document.querySelectorAll(openRows).forEach((row, i) => {
      const parts = {
        RadioItemId: row,
        RadioLabelId: row.querySelector('.select-option-label, .alert-radio-label'),
        RadioBtnId: row.querySelector('ion-radio, .alert-radio-icon'),
      };
      for (const [name, part] of Object.entries(parts)) {
        if (part) part.id = `${prefix}${name}${i + 1}`;
      }
    });
  }, 100);
}

/** Moves the selection class to the option that was chosen. */
export function setClassOnSelectionChange(event: Event, prefix: string): void {
  markSelected(event.target as HTMLElement, prefix);
}

/** Puts the selection class on the option that a field starts with. */
export function setDefaultClassOnSelection(id: string): void {
  const field = document.getElementById(id);
  if (field) markSelected(field, id);
}

function markSelected(field: HTMLElement, prefix: string): void {
  const { value } = field as HTMLSelectElement;
  const options = [...field.querySelectorAll<HTMLOptionElement>('ion-select-option, option')];
  const chosen = options.find((option) => option.value === value);
  if (!chosen) return;
  const selected = `${prefix}SelectedItemClass`;
  document.querySelector(`.${selected}`)?.classList.remove(selected);
  chosen.classList.add(selected);
}
