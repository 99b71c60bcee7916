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

/** UC Browser and the Edge for Android from before Chromium 79 can't run the app. */
export function isSupportedBrowser(userAgent: string): boolean {
  const edgeForAndroid = /EdgA\/(\d+)/i.exec(userAgent);
  return !/ucbrowser/i.test(userAgent) && !(edgeForAndroid && Number(edgeForAndroid[1]) < 79);
}
