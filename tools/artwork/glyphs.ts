/** Line drawings on a grid of 24 × 24. The picture that contains a drawing sets the colour and width of its strokes. */
const phone = '<rect x="7" y="2.5" width="10" height="19" rx="2.2"/><path d="M11 18.4h2"/>';
/**
 * The door starts and ends at y 20.5, the height of the floor line, so the two paths meet. Move
 * both if the floor moves.
 */
const house = '<path d="M4 11l8-7 8 7v8.5a1 1 0 0 1-1 1H5a1 1 0 0 1-1-1z"/><path d="M10 20.5v-6h4v6"/>';
const person = '<circle cx="12" cy="8" r="4"/><path d="M4.5 20.5c.8-4 3.8-6 7.5-6s6.7 2 7.5 6"/>';
/**
 * The stripe runs from x 2.5 to 21.5, exactly the sides of the rectangle. `cardAdd` repeats the
 * stripe and the short line beside an outline of its own, so a change here doesn't reach it.
 */
const card = '<rect x="2.5" y="5" width="19" height="14" rx="2"/><path d="M2.5 9.7h19M6 15h4"/>';
/**
 * Base of several round symbols. It reaches from 3 to 21 on both axes, and the lines in `globe`
 * end on those values, so another radius would leave them short or sticking out.
 */
const disc = '<circle cx="12" cy="12" r="9"/>';
/**
 * After the right side, the path goes down to y 21 and back up to 19 by turns, at x 18, 15, 12, 9
 * and 6, which gives the torn lower edge.
 */
const sheet = '<path d="M6 3h12v18l-3-2-3 2-3-2-3 2z"/>';
/**
 * The two short upright strokes end at y 7.8 and start again at 16.2, where the curve has its top
 * and bottom, so they touch it without crossing it.
 */
const coin =
  '<circle cx="12" cy="12" r="8.5"/><path d="M14.8 9.2c-.6-1-1.6-1.4-2.8-1.4-1.6 0-2.8.8-2.8 2.1 0 2.9 5.6 1.3 5.6 4.2 0 1.3-1.2 2.1-2.8 2.1-1.2 0-2.2-.4-2.8-1.4M12 6v1.8M12 16.2V18"/>';
/**
 * The shackle begins and ends at y 10.5, the top edge of the body. Its arc has a radius of 4,
 * which spans the 8 units from x 8 to 16.
 */
const lock =
  '<rect x="5" y="10.5" width="14" height="10" rx="1.8"/><path d="M8 10.5V7.7a4 4 0 0 1 8 0v2.8M12 14.3v2.6"/>';
const box = '<path d="M12 3l8.5 4.5v9L12 21l-8.5-4.5v-9zM3.5 7.5L12 12l8.5-4.5M12 12v9"/>';
/**
 * The template is evaluated when the module loads, so `disc` must be declared above it. The same
 * holds for the other drawings that are put together from constants.
 */
const globe = `${disc}<path d="M3 12h18M12 3c2.6 2.6 3.8 5.6 3.8 9s-1.2 6.4-3.8 9c-2.6-2.6-3.8-5.6-3.8-9S9.4 5.6 12 3z"/>`;
/**
 * The last stroke, `v.01`, has almost no length. It shows as a dot only because `stroked` in
 * pictures.ts sets round line caps; the dots in `help`, `error`, `info` and `warning` work in the
 * same way.
 */
const waves = '<path d="M3 9.6a13 13 0 0 1 18 0M6 13.1a8.6 8.6 0 0 1 12 0M9 16.4a4.3 4.3 0 0 1 6 0M12 19.6v.01"/>';
/**
 * The second arc and arrowhead are the first ones turned by 180 degrees about (12, 12): the point
 * (19, 3.8) becomes (5, 20.2). Change both halves together to keep the symmetry.
 */
const cycle = '<path d="M5 9.5A7.6 7.6 0 0 1 18.6 8M19 3.8v4.4h-4.4M19 14.5A7.6 7.6 0 0 1 5.4 16M5 20.2v-4.4h4.4"/>';
const building = '<path d="M5 20.5v-16h9v16M14 9.5h5v11M3 20.5h18M8 8h3M8 11.5h3M8 15h3"/>';
/**
 * The brackets leave each side open from 8 to 16. `face` and `fingerAndFace` put their content
 * inside them.
 */
const corners =
  '<path d="M3 8V5a2 2 0 0 1 2-2h3M16 3h3a2 2 0 0 1 2 2v3M21 16v3a2 2 0 0 1-2 2h-3M8 21H5a2 2 0 0 1-2-2v-3"/>';
const smile = '<path d="M8.6 9v1.6M15.4 9v1.6M12 9v4h-1M8.8 15.8c1.9 1.6 4.5 1.6 6.4 0"/>';
/**
 * `fingerAndFace` shrinks this to .55 and moves it by 5.4, which keeps the centre in place: 12 ×
 * .55 + 5.4 = 12. The strokes shrink too, so a width of 1.5 becomes about .83.
 */
const finger =
  '<path d="M6.5 5.4a9.5 9.5 0 0 1 11 0M5.3 13.2a6.7 6.7 0 0 1 13.4 0c0 1.6-.1 3-.4 4.4M7.4 19c.9-1.7 1.2-3.6 1.2-5.8a3.4 3.4 0 0 1 6.8 0c0 2.8-.3 5.3-1 7.6M12 13.2c0 3.2-.5 6-1.5 8.3"/>';
/**
 * The plus is centred on (18, 18) and covers 14.5 to 21.5 on both axes. The drawings that add it
 * have open outlines that stop short of that corner, which is why they don't reuse `phone`,
 * `house` or `card`.
 */
const cornerPlus = '<path d="M18 14.5v7M14.5 18h7"/>';
const qr =
  '<rect x="4" y="4" width="6" height="6" rx="1"/><rect x="14" y="4" width="6" height="6" rx="1"/><rect x="4" y="14" width="6" height="6" rx="1"/><path d="M14 14h2.5v2.5M20 14v2M14 20h2M19.5 19.5v.5"/>';

/**
 * The values are SVG fragments without fill or stroke. Outside a group that sets both, as
 * `stroked` does, SVG would fill the shapes with black and draw no lines. Don't annotate this
 * object as a record with string keys: `Glyph` would then accept any string.
 */
export const glyphs = {
  arrowLeft: '<path d="M19.5 12h-15M11 5.5L4.5 12l6.5 6.5"/>',
  arrowOut: '<path d="M15.5 8.5l6-6M16.8 2.5h4.7v4.7"/>',
  chevronDown: '<path d="M5.5 9l6.5 6.5L18.5 9"/>',
  chevronUp: '<path d="M5.5 15.5L12 9l6.5 6.5"/>',
  close: '<path d="M6 6l12 12M18 6L6 18"/>',
  check: '<path d="M4.5 12.5l5 5 10-10.5"/>',
  help: `${disc}<path d="M9.4 9.7a2.7 2.7 0 1 1 4 2.4c-.9.5-1.4 1-1.4 2M12 16.9v.01"/>`,
  success: `${disc}<path d="M7.8 12.4l2.9 2.9 5.5-6"/>`,
  error: `${disc}<path d="M12 7.3v5.4M12 16.4v.01"/>`,
  info: `${disc}<path d="M12 11v5.6M12 7.6v.01"/>`,
  warning: '<path d="M12 3.8l9.3 16.4H2.7zM12 10v4.6M12 17.4v.01"/>',
  person,
  persons:
    '<circle cx="9" cy="8.5" r="3.6"/><path d="M2.5 19.8c.6-3.5 3.2-5.3 6.5-5.3s5.9 1.8 6.5 5.3M15.3 5.2a3.6 3.6 0 0 1 0 6.6M17.6 14.9c2 .7 3.4 2.3 3.9 4.9"/>',
  editPerson:
    '<circle cx="10" cy="8" r="4"/><path d="M3 20.5c.7-4 3.4-6 7-6 1 0 1.9.2 2.7.5M14.5 20.5l.5-2.5 4.6-4.6 2 2-4.6 4.6z"/>',
  contact:
    '<rect x="4" y="3" width="16" height="18" rx="2"/><circle cx="12" cy="10" r="2.6"/><path d="M7.6 17.4c.6-2.3 2.2-3.4 4.4-3.4s3.8 1.1 4.4 3.4"/>',
  bell: '<path d="M6 17v-5.8a6 6 0 0 1 12 0V17l1.5 1.5h-15zM10 21.2h4M12 3.3v1.9"/>',
  phone,
  phoneAdd: `<path d="M14 21.5H8A2 2 0 0 1 6 19.5v-15a2 2 0 0 1 2-2h7a2 2 0 0 1 2 2V11"/>${cornerPlus}`,
  phoneTopUp: `${phone}<path d="M12.6 6.5l-2.2 3.7h3.2l-2.2 3.7"/>`,
  house,
  houseAdd: `<path d="M12 20.5H5a1 1 0 0 1-1-1V11l8-7 7.5 6.5"/>${cornerPlus}`,
  houseAndPhone:
    '<path d="M11 20H4.5a1 1 0 0 1-1-1v-8L10.5 5l4 3.4"/><rect x="14" y="11" width="7" height="10.5" rx="1.6"/><path d="M17 18.7h1"/>',
  building,
  buildingAndPhone:
    '<path d="M4 20.5V4h9v4.5M2.5 20.5H11M7 8h3M7 11.5h3M7 15h3"/><rect x="14" y="11" width="7" height="10.5" rx="1.6"/><path d="M17 18.7h1"/>',
  call: '<path d="M5 3.8h3.6l1.6 4.3-2.1 1.6a12.5 12.5 0 0 0 6.2 6.2l1.6-2.1 4.3 1.6V19a1.5 1.5 0 0 1-1.6 1.5C10.7 20 4 13.3 3.5 5.4A1.5 1.5 0 0 1 5 3.8z"/>',
  message:
    '<path d="M4.5 4.5h15A1.5 1.5 0 0 1 21 6v9.5a1.5 1.5 0 0 1-1.5 1.5H12l-4.5 3.7V17h-3A1.5 1.5 0 0 1 3 15.5V6a1.5 1.5 0 0 1 1.5-1.5zM7.5 9h9M7.5 12.6h5.5"/>',
  face: `${corners}${smile}`,
  finger,
  fingerAndFace: `${corners}<g transform="translate(5.4 5.4) scale(.55)">${finger}</g>`,
  landline:
    '<path d="M3.5 10V7.8A2.8 2.8 0 0 1 6.3 5h11.4a2.8 2.8 0 0 1 2.8 2.8V10h-4.3V8.3H7.8V10zM7.3 12.3h9.4l2.3 7.2H5z"/><circle cx="12" cy="15.9" r="1.5"/>',
  waves,
  noWaves: `${waves}<path d="M4 3l16 18"/>`,
  globe,
  tv: '<rect x="2.5" y="5" width="19" height="12" rx="1.6"/><path d="M8 20.3h8"/>',
  box,
  layers: '<path d="M12 3.5l9 4.5-9 4.5L3 8zM3 12.2l9 4.5 9-4.5M3 16.3l9 4.5 9-4.5"/>',
  sim: '<path d="M7.5 3H14l4.5 4.5V20a1 1 0 0 1-1 1h-10a1 1 0 0 1-1-1V4a1 1 0 0 1 1-1z"/><rect x="9.3" y="11" width="6.4" height="6.3" rx="1"/><path d="M12.5 11v6.3"/>',
  gift: '<rect x="4.5" y="11" width="15" height="9.5" rx="1"/><path d="M3 7.5h18V11H3zM12 7.5v13M12 7.5c-1.2-3.8-5.3-4.6-5.5-2.2-.1 1.6 2.5 2.2 5.5 2.2s5.6-.6 5.5-2.2C17.3 2.9 13.2 3.7 12 7.5z"/>',
  refresh: '<path d="M19.7 12a7.7 7.7 0 1 1-2.3-5.5M19.7 3.5v4.4h-4.4"/>',
  cycle,
  trash:
    '<path d="M4.5 6.5h15M9 6.5V4h6v2.5M6.5 6.5l.8 13a1 1 0 0 0 1 .9h7.4a1 1 0 0 0 1-.9l.8-13M10 10.5v6M14 10.5v6"/>',
  eye: '<path d="M2.5 12C5 7.6 8.2 5.5 12 5.5s7 2.1 9.5 6.5c-2.5 4.4-5.7 6.5-9.5 6.5S5 16.4 2.5 12z"/><circle cx="12" cy="12" r="3"/>',
  share:
    '<circle cx="18" cy="5.5" r="2.5"/><circle cx="6" cy="12" r="2.5"/><circle cx="18" cy="18.5" r="2.5"/><path d="M8.2 10.8l7.6-4.1M8.2 13.2l7.6 4.1"/>',
  download: '<path d="M12 4v11.5M7 11l5 5 5-5M4.5 20h15"/>',
  clock: `${disc}<path d="M12 6.8V12l3.5 2.2"/>`,
  hourglass:
    '<path d="M6.5 3h11M6.5 21h11M8 3c0 4.3 1.5 6.5 4 9 2.5-2.5 4-4.7 4-9M8 21c0-4.3 1.5-6.5 4-9 2.5 2.5 4 4.7 4 9M10.3 18.5h3.4"/>',
  card,
  cardAdd: `<path d="M12.5 19h-8a2 2 0 0 1-2-2V7a2 2 0 0 1 2-2h15a2 2 0 0 1 2 2v5M2.5 9.7h19M6 15h4"/>${cornerPlus}`,
  cardCycle:
    '<path d="M10.5 17H4.5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2h15a2 2 0 0 1 2 2v3M2.5 8.5h19M6 13h3M13.3 15.7a4.3 4.3 0 0 1 7.7-1.5M21.2 11.3v3h-3M21.7 18.3a4.3 4.3 0 0 1-7.7 1.5M13.8 22.7v-3h3"/>',
  calendar:
    '<rect x="4" y="5.5" width="16" height="15" rx="1.6"/><path d="M4 10.3h16M8 3.5v4M16 3.5v4M9 15l2.3 2.3L15.5 13"/>',
  bill: `${sheet}<path d="M9 8h6M9 12h6"/>`,
  list: '<rect x="5" y="4.5" width="14" height="16.5" rx="1.6"/><path d="M9 3h6v3H9zM8.5 10.5h7M8.5 14h7M8.5 17.5h4"/>',
  camera:
    '<path d="M4 7.5h3.5L9.2 5h5.6l1.7 2.5H20a1 1 0 0 1 1 1V18a1 1 0 0 1-1 1H4a1 1 0 0 1-1-1V8.5a1 1 0 0 1 1-1z"/><circle cx="12" cy="13" r="3.4"/>',
  barcode: '<path d="M3 8V5h3M18 5h3v3M21 16v3h-3M6 19H3v-3M7 9v6M10 9v6M12.5 9v6M17 9v6M15 9v6"/>',
  shield: '<path d="M12 3l7.5 2.8v5.7c0 4.6-3 7.9-7.5 9.5-4.5-1.6-7.5-4.9-7.5-9.5V5.8zM8.7 11.9l2.4 2.4 4.3-4.7"/>',
  lock,
  logOut: '<path d="M13.5 4H6a1 1 0 0 0-1 1v14a1 1 0 0 0 1 1h7.5M10 12h10.5M16.5 8l4 4-4 4"/>',
  at: '<circle cx="12" cy="12" r="3.7"/><path d="M15.7 8.3v4.9c0 3.3 5 2.8 5-1.2a8.7 8.7 0 1 0-3.5 7"/>',
  coin,
  coins: '<circle cx="9" cy="9" r="6"/><path d="M17 9.3a6 6 0 1 1-7.7 7.7"/>',
  wallet: '<path d="M17.5 8.5v-3h-12a2 2 0 0 0-2 2v10a2 2 0 0 0 2 2h15v-11h-15a2 2 0 0 1-2-1.5M16.5 14v.01"/>',
  loan: '<circle cx="14" cy="7.5" r="4.5"/><path d="M3 13.5h3.5l3.5 1.8h3.5a1.5 1.5 0 0 1 0 3H10M15 17l4.3-1.7a1.5 1.5 0 0 1 1.2 2.7L14 21.5 6.5 20H3M14 5.8v3.4"/>',
  bolts: '<path d="M7.5 3l-5 10h4L5 21l6-11H7l3-7zM17.5 3l-5 10h4L15 21l6-11h-4l3-7z"/>',
  pencil: '<path d="M4 20l1-4.5L16.5 4A1.8 1.8 0 0 1 19 4l1 1a1.8 1.8 0 0 1 0 2.5L8.5 19zM14.5 6L18 9.5"/>',
  smallClock: '<circle cx="17.8" cy="6" r="4.3"/><path d="M17.8 3.8v2.4l1.5 1"/>',
  bank: '<path d="M3.5 9.5L12 4l8.5 5.5zM5.5 12.5v5M10 12.5v5M14 12.5v5M18.5 12.5v5M3.5 20.3h17"/>',
  qr,
} as const;

/**
 * Follows the keys above, so renaming or removing a drawing causes a type error wherever its old
 * name is used as a `Glyph`.
 */
export type Glyph = keyof typeof glyphs;
