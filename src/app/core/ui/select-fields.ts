/** Marks the selected option of a select field with a CSS class, so that tools outside the app can find it. */
export function setDefaultClassOnSelection(id: string): void {
  const field = document.getElementById(id) as HTMLSelectElement | null;
  const options = [...(field?.querySelectorAll<HTMLOptionElement>('ion-select-option, option') ?? [])];
  const chosen = options.find((option) => option.value === field?.value);
  if (!chosen) return;
  const selected = `${id}SelectedItemClass`;
  document.querySelector(`.${selected}`)?.classList.remove(selected);
  chosen.classList.add(selected);
}
