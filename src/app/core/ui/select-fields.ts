/** Marks the selected option of a select field with a class, by which outside tools find it. */
export function setDefaultClassOnSelection(id: string): void {
  const field = document.getElementById(id) as HTMLSelectElement | null;
  const options = [...(field?.querySelectorAll<HTMLOptionElement>('ion-select-option, option') ?? [])];
  const chosen = options.find((option) => option.value === field?.value);
  if (!chosen) return;
  const selected = `${id}SelectedItemClass`;
  document.querySelector(`.${selected}`)?.classList.remove(selected);
  chosen.classList.add(selected);
}
