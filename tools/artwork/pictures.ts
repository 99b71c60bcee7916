/*
 * Builds `pictures`, the table from file path to picture description; nothing here writes a file.
 * Small factories wrap a drawing from `glyphs`, or a logo from marks.ts, in a size, a colour and a
 * `viewBox`. For payment methods, `symbolOf` first picks the drawing from the facts about the
 * method, `methods` keeps the result, and `pictures` places it under one or more paths. The
 * constants are evaluated from top to bottom when the module loads, so `methods` must come after
 * `line` and `symbolOf`, and `pictures` must come last.
 */
import { paymentMethodCodes, type PaymentMethodCode } from '../../src/app/core/names/payments';
import { factsOfMethod, type MethodGroup } from '../../src/app/core/payment/payment-facts';
import { glyphs, type Glyph } from './glyphs';
import { ink, keldaSign, norvoSign, word, type Picture } from './marks';

/**
 * Shapes inside the group inherit these attributes. The width is in units of the drawing's grid,
 * so it grows and shrinks with any scale around the group. The round caps also make the dots
 * visible that are drawn as strokes of almost no length.
 */
const stroked = (glyph: Glyph, colour: string, weight: number): string =>
  `<g fill="none" stroke="${colour}" stroke-width="${weight}" stroke-linecap="round" stroke-linejoin="round">${glyphs[glyph]}</g>`;

/**
 * The `viewBox` stays at 24 × 24 whatever the size, so a larger picture gets thicker lines, too:
 * at size 32, the weight of 1.75 is drawn 1.75 × 32 / 24 ≈ 2.3 pixels wide in the layout.
 */
const line = (glyph: Glyph, colour: string = ink.brand, size = 24, weight = 1.75): Picture => ({
  width: size,
  height: size,
  viewBox: '0 0 24 24',
  body: stroked(glyph, colour, weight),
});

/** Creates a picture of the given size that a line drawing fills. */
const framed = (glyph: Glyph, width: number, height: number, viewBox: string): Picture => ({
  width,
  height,
  viewBox,
  body: stroked(glyph, ink.brand, 1.5),
});

/** Draws the picture for outgoing calls or messages: an arrow beside a smaller drawing. */
const outgoing = (glyph: Glyph): Picture => marked(glyph, 'arrowOut');

/**
 * Shrinks the main drawing to 18.72 units and moves it down by 5, which frees the top right
 * corner. The sign is neither moved nor scaled, so it must be a glyph that draws only in that
 * corner, as `arrowOut` and `smallClock` do. The main drawing has a weight of 2 because scaling
 * reduces it to 1.56, close to the 1.75 of the sign. `outgoing` may refer to this constant from
 * above, because it is called only after both exist.
 */
const marked = (glyph: Glyph, sign: Glyph): Picture => ({
  width: 24,
  height: 24,
  body: `<g transform="translate(0 5) scale(.78)">${stroked(glyph, ink.brand, 2)}</g>${stroked(sign, ink.accent, 1.75)}`,
});

/** Creates a picture with a line drawing on a light disc, for the top of a page or the start of a row. */
const badge = (glyph: Glyph, size: number): Picture => ({
  width: size,
  height: size,
  viewBox: '0 0 40 40',
  body: `<circle cx="20" cy="20" r="20" fill="${ink.tint}"/><g transform="translate(8 8)">${stroked(glyph, ink.brand, 1.5)}</g>`,
});

/** Creates a picture with a white symbol on a coloured disc, which shows whether an action succeeded. */
const seal = (path: string, colour: string, size = 56): Picture => ({
  width: size,
  height: size,
  viewBox: '0 0 24 24',
  body: `<circle cx="12" cy="12" r="12" fill="${colour}"/><path d="${path}" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/>`,
});
/**
 * This and the next two are bare path data, not elements as in `glyphs`, because `seal` puts them
 * into a `d` attribute. They use its grid of 24 × 24.
 */
const tick = 'M7 12.4l3.5 3.5L17 8.8';
const cross = 'M8.2 8.2l7.6 7.6M15.8 8.2l-7.6 7.6';
/**
 * The stem runs from y 6.5 to 13. The stroke at 17 has almost no length, and the round caps in
 * `seal` turn it into the dot.
 */
const mark = 'M12 6.5v6.5M12 17v.01';

/**
 * The letter is real text, so its shape depends on the fonts at hand, unlike the strokes of
 * `word`. The `y` of 17 is the baseline: a capital of size 14 is about 10 units high, so it fills
 * 7 to 17, around the centre at 12. The ring reaches 11 + .75 = 11.75 units from the centre and so
 * isn't cut off.
 */
const initial = (letter: string, colour: string): Picture => ({
  width: 24,
  height: 24,
  body: `<circle cx="12" cy="12" r="11" fill="#fff" stroke="${colour}" stroke-width="1.5"/><text x="12" y="17" text-anchor="middle" font-family="Arial, Helvetica, sans-serif" font-weight="700" font-size="14" fill="${colour}">${letter}</text>`,
});

/**
 * The icon is 24 × 1.66 ≈ 40 units wide and ends near x 56, which leaves 16 before the texts at
 * 72. The texts neither wrap nor shrink, so a longer one has to fit into the 178 units on the
 * right.
 */
const storeBadge = (above: string, store: string): Picture => ({
  width: 250,
  height: 74,
  body: `<rect width="250" height="74" rx="12" fill="${ink.brand}"/><g transform="translate(16 17) scale(1.66)">${stroked('download', ink.white, 1.75)}</g><g fill="#fff" font-family="Arial, Helvetica, sans-serif"><text x="72" y="28" font-size="13">${above}</text><text x="72" y="54" font-size="26" font-weight="700">${store}</text></g>`,
});

/**
 * `corner` and `scale` refer to the grid of 48 × 48, not to `size`. The offsets put the point (12,
 * 11.6) of the sign on the centre (24, 24) at any scale: at 1.2, the sign moves to (9.6, 10.08).
 * With a density of 1, `size` is also the width of a PNG file in pixels; the default would make
 * app-192.png 384 pixels wide.
 */
const appIcon = (size: number, corner: number, scale: number): Picture => ({
  width: size,
  height: size,
  density: 1,
  viewBox: '0 0 48 48',
  body: `<rect width="48" height="48" rx="${corner}" fill="${ink.brand}"/>${keldaSign(24 - 12 * scale, 24 - 11.6 * scale, scale, ink.white, ink.light)}`,
});

const norvoLogo: Picture = {
  width: 150,
  height: 44,
  density: 1,
  body: norvoSign(0, 5, 1.5, ink.brand, ink.both) + word('norvo', 48, 9.5, 1.15, ink.brand, 4),
};

/**
 * The suffix may end in a folder or in the start of a file name: 'alert/web-' gives
 * assets/imgs/alert/web-success.svg. The close buttons aren't part of the set and have entries of
 * their own.
 */
const alert = (suffix: 'alert/' | 'alert/web-' | 'in-card-alert/'): Record<string, Picture> => ({
  [`assets/imgs/${suffix}success.svg`]: line('success', ink.success),
  [`assets/imgs/${suffix}error.svg`]: line('error', ink.error),
  [`assets/imgs/${suffix}warning.svg`]: line('warning', ink.warning),
  [`assets/imgs/${suffix}info.svg`]: line('info', ink.info),
});

/**
 * The keys are file names, not glyphs: `phone` shows the drawing `call`. `pictures` goes through
 * this table twice, so a new key needs two files, such as gift.png and gift-active.png.
 */
const tabs: Record<string, Glyph> = {
  preplan: 'sim',
  megapacks: 'layers',
  phone: 'call',
  globe: 'globe',
  internet: 'waves',
  recargas: 'phoneTopUp',
  gift: 'gift',
};

/** Symbol for each method group, such as cards. It doesn't show the provider, whose name is beside the picture. */
const methodGroupGlyphs: Record<MethodGroup, Glyph> = {
  card: 'card',
  balance: 'coin',
  loan: 'loan',
  bill: 'bill',
  free: 'gift',
  wallet: 'wallet',
  account: 'bank',
  bank: 'bank',
  qr: 'qr',
  paypal: 'wallet',
};

const symbolOf = (code: PaymentMethodCode): Glyph => {
  const { group, place, addressPrefix } = factsOfMethod(code);
  // This check comes first, so the coins win over both the place and the group of the method.
  if (addressPrefix === 'bitcoins') return 'coins';
  // The place wins over the group: a method of the group `wallet` whose place is 'phone' gets the
  // phone, not the wallet.
  return place === 'phone' ? 'phone' : methodGroupGlyphs[group];
};

/**
 * `Object.fromEntries` loses the exact keys, so the cast restores them. The compiler doesn't
 * verify it; it holds as long as `paymentMethodCodes` lists every `PaymentMethodCode`. `newcard`
 * has its own line because its drawing doesn't come from `symbolOf`.
 */
const methods: Record<PaymentMethodCode | 'newcard', Picture> = {
  newcard: line('cardAdd'),
  ...(Object.fromEntries(paymentMethodCodes.map((code) => [code, line(symbolOf(code))])) as Record<
    PaymentMethodCode,
    Picture
  >),
};

/**
 * Without `as const`, the values would have the type `string`, which `line` doesn't accept as a
 * glyph.
 */
const cardBrands = { visa: 'card', mastercard: 'card', amex: 'card', dinersclub: 'card', discover: 'card' } as const;

/**
 * Turns a table of names into entries for `pictures`: with the first use of `tabs`, `gift` becomes
 * 'assets/tab-view/gift.png' with a muted drawing. If two names led to the same path, the later
 * one would silently replace the earlier one, as also happens when the result is spread into
 * `pictures`.
 */
const named = <T>(entries: Record<string, T>, path: (name: string) => string, draw: (entry: T) => Picture) =>
  Object.fromEntries(Object.entries(entries).map(([name, entry]) => [path(name), draw(entry)]));

/**
 * All pictures in the folder public/. White pictures are for dark blue backgrounds: the toolbars and the list of
 * accounts. The colours `ink.both` and `ink.errorBoth` are for pictures that appear on dark and on light backgrounds.
 */
export const pictures: Record<string, Picture> = {
  'favicon.svg': appIcon(48, 10, 1.5),
  'assets/icon/app-192.png': appIcon(192, 0, 1.2),
  'assets/icon/app-512.png': appIcon(512, 0, 1.2),
  // Picture from which the icons and splash screens of the device builds are made. No page shows it.
  '../tools/artwork/device/logo.png': appIcon(1024, 0, 1.2),

  'assets/imgs/norvo-logo/norvo-logo.svg': {
    width: 50,
    height: 36,
    body: norvoSign(15.5, 0, 0.8, ink.white, ink.light) + word('norvo', 2.5, 22.5, 0.53, ink.white, 4.2),
  },
  'assets/imgs/norvo-logo/kelda-logo.svg': {
    width: 96,
    height: 41,
    body: keldaSign(0, 7, 1.1, ink.white, ink.light) + word('kelda', 33, 12.5, 0.78, ink.white, 4),
  },
  'assets/imgs/norvo-logo/norvo-en-linea-back-white.svg': {
    width: 136,
    height: 41,
    body: word('norvo', 2, 13, 0.62, ink.white, 4.6) + word('en línea', 62, 13, 0.62, ink.light, 2.6),
  },
  'assets/imgs/norvo-en-linea.svg': {
    width: 176,
    height: 49,
    body: word('norvo', 4, 15, 0.8, ink.brand, 4.6) + word('en línea', 81, 15, 0.8, ink.accent, 2.6),
  },
  'assets/imgs/norvo-logo-light-mode.png': norvoLogo,
  'assets/imgs/norvo-logo-light-mode@2x.png': norvoLogo,
  'assets/imgs/norvo-logo-light-mode@3x.png': norvoLogo,

  // Pictures for the dark blue toolbars and the list of accounts.
  'assets/imgs/back-arrow.png': line('arrowLeft', ink.white),
  'assets/imgs/back.png': line('arrowLeft', ink.white),
  'assets/imgs/close/close.svg': line('close', ink.white),
  'assets/imgs/help.svg': line('help', ink.white),
  'assets/imgs/web-help.svg': line('help', ink.white),
  'assets/imgs/profile.svg': line('person', ink.white),
  'assets/imgs/web-down-arrow.svg': line('chevronDown', ink.white),
  'assets/imgs/web-up-arrow.svg': line('chevronUp', ink.white),
  'assets/imgs/phone.svg': line('phone', ink.white),
  'assets/imgs/home.svg': line('house', ink.white),
  'assets/imgs/check.svg': line('check', ink.white),
  'assets/imgs/add-home.svg': line('houseAdd', ink.white),
  'assets/imgs/add-phone.svg': line('phoneAdd', ink.white),
  'assets/imgs/eye-white.svg': line('eye', ink.white),
  'assets/imgs/refresh-dark-mode@2x.png': line('cycle', ink.white),
  'assets/imgs/mobile-white.svg': line('phone', ink.white),
  'assets/imgs/notification.png': line('bell'),
  'assets/imgs/delete.svg': line('trash', ink.errorBoth),

  ...alert('alert/'),
  ...alert('alert/web-'),
  ...alert('in-card-alert/'),
  'assets/imgs/alert/close.svg': line('close', ink.muted),
  'assets/imgs/alert/web-close.svg': line('close', ink.muted),
  'assets/imgs/popup-alert-success.png': line('success', ink.success),
  'assets/imgs/popup-alert-error.png': line('error', ink.error),
  'assets/imgs/warning-icon.png': line('warning', ink.error),
  'assets/imgs/timer.png': line('clock'),
  'assets/icon/icon-tooltip.png': line('info', ink.accent),
  'assets/icon/ok.png': seal(tick, ink.success),
  'assets/imgs/failure.svg': seal(cross, ink.error),
  'assets/imgs/warning.svg': seal(mark, ink.warning),

  // Pictures for back buttons, the side menu, the sign-in and other general parts of the app.
  'assets/imgs/web-back.png': line('arrowLeft'),
  'assets/imgs/back.svg': line('arrowLeft'),
  'assets/imgs/chevron-down-outline.svg': line('chevronDown'),
  'assets/imgs/chevron-up-outline.svg': line('chevronUp'),
  'assets/imgs/group.png': badge('persons', 96),
  'assets/imgs/offline_icon.svg': badge('noWaves', 96),
  'assets/imgs/en-espera.svg': badge('hourglass', 120),
  'assets/imgs/at.svg': line('at'),
  'assets/imgs/menu-list-imgs/user-icon/modify-profile.svg': line('editPerson'),
  'assets/imgs/menu-list-imgs/pq-rs.png': line('message'),
  'assets/imgs/menu-list-imgs/roles/users.png': line('persons'),
  'assets/imgs/menu-list-imgs/global-logout-icons/profile-icons-modify-profile.png': line('lock'),
  'assets/imgs/menu-list-imgs/global-logout-icons/Shield_Check.png': line('shield'),
  'assets/imgs/menu-list-imgs/logout-img/log-out.svg': line('logOut'),
  'assets/imgs/login-bg/icon-hogar-mobile@2x.png': badge('houseAndPhone', 64),
  'assets/imgs/login-bg/icon-mobile@2x.png': badge('phone', 64),
  'assets/imgs/google.png': initial('G', '#3a5f95'),
  'assets/imgs/facebook.png': initial('f', '#34507f'),
  'assets/imgs/faceid.png': badge('face', 96),
  'assets/imgs/fingerprint.png': badge('finger', 96),
  'assets/imgs/biometric.png': badge('fingerAndFace', 96),
  'assets/imgs/verification-photo.png': badge('face', 48),
  'assets/imgs/verification-question.png': badge('help', 48),
  'assets/imgs/verification-lock.png': badge('lock', 96),

  // Pictures for pages about accounts.
  'assets/imgs/home/default-account@3x.png': badge('person', 40),
  'assets/imgs/home/mobile-individual@3x.png': badge('phone', 40),
  'assets/imgs/home/mobile-business@3x.png': badge('buildingAndPhone', 40),
  'assets/imgs/home/home-individual@3x.png': badge('house', 40),
  'assets/imgs/home/home-business@3x.png': badge('building', 40),
  'assets/imgs/home/convergent-individual@3x.png': badge('houseAndPhone', 40),
  'assets/imgs/home/convergent-business@3x.png': badge('buildingAndPhone', 40),
  'assets/imgs/mobile-home-icon@3x.png': badge('houseAndPhone', 48),
  'assets/imgs/mobile-account@2x.png': badge('phone', 48),
  'assets/imgs/refresh-blue-mode@2x.png': line('cycle'),

  // Pictures for pages about the use of data, calls and messages.
  'assets/imgs/phone.png': line('call'),
  'assets/imgs/message.png': framed('message', 28, 21, '2 3.7 20 17.7'),
  'assets/imgs/message-no-data.png': framed('message', 24, 19, '2 3.7 20 17.7'),
  'assets/imgs/call-no-data.png': framed('phone', 17, 30, '6 1.5 12 21'),
  'assets/imgs/call-empty.png': framed('call', 29, 30, '2.5 2.8 19 18.7'),
  'assets/imgs/call-outgoing.png': outgoing('call'),
  'assets/imgs/sms-outgoing.png': outgoing('message'),
  'assets/imgs/tooltip@2x.png': line('info'),
  'assets/imgs/internet-empty.png': framed('globe', 28, 31, '2 2 20 20'),
  'assets/imgs/internet-no-data.png': framed('waves', 27, 22, '2 4.5 20 16'),
  'assets/imgs/light-theme@2x.png': framed('house', 30, 31, '3 3 18 18.5'),
  'assets/imgs/autopay-no-data.svg': framed('calendar', 24, 31, '3 2.5 18 19'),
  'assets/imgs/invoices-no-data.png': framed('bill', 24, 31, '5 2 14 20'),
  'assets/imgs/suscripciones-no-data.png': framed('list', 24, 31, '4 2 16 20'),
  'assets/icon/autopacks-nodata.png': framed('box', 30, 31, '2.5 2 19 20'),
  'assets/imgs/internet.svg': line('waves'),
  'assets/imgs/telephonia.svg': line('landline'),
  'assets/imgs/tv.png': line('tv'),
  'assets/imgs/bundle.png': line('layers'),
  'assets/imgs/load.svg': line('refresh', ink.muted),
  'assets/imgs/watch-icon.png': line('clock', ink.muted),

  // Pictures for offers, top-ups and payments.
  ...named(
    tabs,
    (name) => `assets/tab-view/${name}.png`,
    (glyph) => line(glyph, ink.muted),
  ),
  ...named(
    tabs,
    (name) => `assets/tab-view/${name}-active.png`,
    (glyph) => line(glyph, ink.accent, 24, 2.1),
  ),
  'assets/custom-icons/phone-recharge.png': line('phoneTopUp'),
  'assets/icon/camera.png': line('camera'),
  'assets/icon/icon-barcode.png': line('barcode'),
  'assets/icon/icon-autopayments.svg': line('cycle', ink.accent),
  'assets/imgs/contact.png': line('contact'),
  'assets/imgs/blue-phone.png': line('call', ink.accent),
  'assets/imgs/blue-pencil.png': line('pencil', ink.accent),
  'assets/imgs/call-timer.png': marked('call', 'smallClock'),
  'assets/imgs/double-recharge.png': line('bolts', ink.accent),
  'assets/imgs/down.png': line('chevronDown'),
  'assets/imgs/down-arrow.png': line('chevronDown'),
  'assets/imgs/up-arrow.png': line('chevronUp'),
  'assets/imgs/download.svg': line('download'),
  'assets/imgs/download.png': line('download'),
  'assets/imgs/share.png': line('share'),
  'assets/imgs/card-1_auto-pay_icon.png': line('card', ink.brand, 32),
  'assets/imgs/card-2_auto-pay_icon.png': line('cardCycle', ink.brand, 32),
  'assets/imgs/card_image_icon.svg': line('card'),
  ...named(
    cardBrands,
    (brand) => `assets/credit-card-icons/${brand}.svg`,
    (glyph) => line(glyph),
  ),
  'assets/credit-card-icons/nequi-icon.png': methods['Async_Nequi'],
  ...named(
    methods,
    (code) => `assets/bill-pay-icons/${code}.png`,
    (picture) => picture,
  ),
  'assets/bancard/creditCard.png': methods['creditCard'],
  'assets/bancard/bancard.png': methods['bancard'],

  // Pictures that appear on the page update.html, which leads to the app stores.
  'imgs/appstore-badge.svg': storeBadge('Descárgala en', 'App Store'),
  'imgs/playstore-badge.png': storeBadge('Descárgala en', 'Google Play'),
};
