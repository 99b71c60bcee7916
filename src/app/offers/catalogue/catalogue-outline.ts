/** The heights of the catalogue's sections, its banner and its first groups, in pixels. */
export const CATALOGUE_CARDS: readonly number[] = [80, 84, 284, 72];
