/** Heights of the placeholders for the catalogue's sections, banner and first groups, in pixels. */
export const CATALOGUE_CARDS: readonly number[] = [80, 84, 284, 72];
