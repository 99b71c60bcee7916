const names: readonly (readonly [name: string, sign: RegExp])[] = [
  ['edge', /edge\//],
  ['edge-chromium', /edga?\/|edgios\//],
  ['opera', /opr\//],
  ['samsung', /samsungbrowser\//],
  ['firefox', /firefox\/|fxios\//],
  ['chrome', /chrome\/|crios\//],
  ['safari', /safari\//],
];

export function browserNameOf(userAgent: string): string {
  return names.find(([, sign]) => sign.test(userAgent.toLowerCase()))?.[0] ?? '';
}

/** Tells whether a browser can run the app. UC Browser and versions of Edge for Android before Chromium 79 can't. */
export function isSupportedBrowser(userAgent: string): boolean {
  const edgeForAndroid = /EdgA\/(\d+)/i.exec(userAgent);
  return !/ucbrowser/i.test(userAgent) && !(edgeForAndroid && Number(edgeForAndroid[1]) < 79);
}
