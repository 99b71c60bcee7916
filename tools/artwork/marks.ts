export const ink = {
  brand: '#1b2f5b',
  accent: '#0e6fa3',
  /** Blue that is visible both on white and on the dark blue of the brand. */
  both: '#2b93cf',
  light: '#7cc8f2',
  white: '#ffffff',
  muted: '#566179',
  tint: '#e1eaf6',
  success: '#1a7440',
  warning: '#b86400',
  error: '#b3261e',
  errorBoth: '#e5484d',
  info: '#0e5f96',
} as const;

export interface Picture {
  width: number;
  height: number;
  body: string;
  /** Part of the drawing that the picture shows. By default, it shows the whole drawing. */
  viewBox?: string;
  /**
   * Resolution of a PNG file: pixels of the file for each pixel of the layout. The default is 2, as on ordinary phones.
   * A number in the file's name, such as "@3x", takes precedence.
   */
  density?: number;
}

/**
 * Letters for the names in logos, drawn as strokes: the width of each letter, and its path. The baseline is at 20, and
 * small letters are 14 high.
 */
const letters: Record<string, [width: number, path: string]> = {
  a: [14, 'M7 6a7 7 0 1 0 0 14a7 7 0 1 0 0-14zM14 6v14'],
  d: [14, 'M7 6a7 7 0 1 0 0 14a7 7 0 1 0 0-14zM14-1v21'],
  e: [14, 'M.3 13H14A7 7 0 1 0 11.8 18.1'],
  í: [0, 'M0 6v14M-.5.5L2-2.5'],
  k: [10, 'M0-1v21M9.5 6L0 14M3.7 11L10 20'],
  l: [0, 'M0-1v21'],
  n: [12, 'M0 6v14M0 12a6 6 0 0 1 12 0v8'],
  o: [14, 'M7 6a7 7 0 1 0 0 14a7 7 0 1 0 0-14z'],
  r: [7, 'M0 6v14M0 12.5a6.5 6.5 0 0 1 7-6.2'],
  v: [13, 'M0 6l6.5 14L13 6'],
  ' ': [4, ''],
};

/** Draws a word with the strokes in `letters`, so that it looks the same whichever fonts are installed. */
export function word(text: string, x: number, y: number, scale: number, colour: string, weight = 3.6): string {
  let pen = 0;
  const glyphs = [...text].map((letter) => {
    const [width, path] = letters[letter];
    const drawn = path && `<path transform="translate(${pen})" d="${path}"/>`;
    pen += width + 6;
    return drawn;
  });
  return `<g transform="translate(${x} ${y}) scale(${scale})" fill="none" stroke="${colour}" stroke-width="${weight}" stroke-linecap="round" stroke-linejoin="round">${glyphs.join('')}</g>`;
}

/** Draws the logo of Norvo: an N that ends in a signal. */
export const norvoSign = (x: number, y: number, scale: number, colour: string, dot: string): string =>
  `<g transform="translate(${x} ${y}) scale(${scale})"><path d="M5 20V6l14 13v-7.5" fill="none" stroke="${colour}" stroke-width="3.6" stroke-linecap="round" stroke-linejoin="round"/><circle cx="19" cy="5.3" r="2.7" fill="${dot}"/></g>`;

/** Draws the logo of Kelda: a drop above the spring from which it rises. */
export const keldaSign = (x: number, y: number, scale: number, colour: string, drop: string): string =>
  `<g transform="translate(${x} ${y}) scale(${scale})"><path d="M12 1.5c3.3 4 5 6.6 5 9a5 5 0 0 1-10 0c0-2.4 1.7-5 5-9z" fill="${drop}"/><path d="M2.5 14.5c1.8 4.2 5.3 6.7 9.5 6.7s7.7-2.5 9.5-6.7" fill="none" stroke="${colour}" stroke-width="3" stroke-linecap="round"/></g>`;
