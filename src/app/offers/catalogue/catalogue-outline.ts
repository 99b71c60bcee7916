/** Heights of the loading placeholders of the catalogue, in pixels, from top to bottom. */
export const CATALOGUE_CARDS: readonly number[] = [80, 84, 284, 72];
