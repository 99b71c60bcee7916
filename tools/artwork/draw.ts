/**
 * Draws all pictures of the app from the tables beside this file:
 * `npx tsx tools/artwork/draw.ts [part of a path]`. Needs Chromium, OptiPNG, and ImageMagick for the spinner.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { findChromium } from '../browsers';
import { ink, type Picture } from './marks';
import { pictures } from './pictures';

const out = new URL('../../public/', import.meta.url).pathname;
/**
 * Without an argument this is empty, and every path includes an empty text, so all pictures are
 * drawn.
 */
const only = process.argv[2] ?? '';

const svg = ({ width, height, viewBox, body }: Picture): string =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${viewBox ?? `0 0 ${width} ${height}`}">${body}</svg>`;

/**
 * Renders at the final number of pixels: a picture 48 wide with density 2 gets a viewport and an
 * SVG 96 wide. The `viewBox` scales the drawing with it.
 */
async function png(page: Page, picture: Picture, density: number, background = 'transparent'): Promise<Buffer> {
  const width = picture.width * density;
  const height = picture.height * density;
  await page.setViewportSize({ width, height });
  await page.setContent(
    `<style>body{margin:0;background:${background}}svg{display:block;width:${width}px;height:${height}px}</style>${svg(picture)}`,
  );
  // Keeps the page transparent where nothing is painted. A colour given as `background` is still
  // painted.
  return page.screenshot({ omitBackground: true });
}

async function spinner(page: Page): Promise<void> {
  const frames = mkdtempSync(join(tmpdir(), 'spinner-'));
  const steps = 12;
  for (let step = 0; step < steps; step++) {
    const ring = (colour: string, dash: string) =>
      `<circle cx="24" cy="24" r="18" fill="none" stroke="${colour}" stroke-width="5" stroke-linecap="round" stroke-dasharray="${dash}"/>`;
    // Each of the 12 steps turns the arc by 30 degrees, so step 3 stands at 90. The circle is
    // about 113 long, so the gap of 200 leaves room for only one dash of 34.
    const body = `${ring(ink.tint, 'none')}<g transform="rotate(${(360 / steps) * step} 24 24)">${ring(ink.brand, '34 200')}</g>`;
    // The names run from 10 to 21. With two digits each, they sort in the order of the steps.
    writeFileSync(join(frames, `${10 + step}.png`), await png(page, { width: 48, height: 48, body }, 1, 'white'));
  }
  // A GIF has no partly transparent pixels, so the frames are drawn on white, which then becomes
  // transparent.
  execFileSync('convert', [
    ...['-delay', '7', '-dispose', 'Background', '-loop', '0', join(frames, '*.png'), '-transparent', 'white'],
    ...['-colors', '16', '-layers', 'OptimizeFrame', join(out, 'assets/imgs/spinner.gif')],
  ]);
  copyFileSync(join(out, 'assets/imgs/spinner.gif'), join(out, 'imgs/spinner.gif'));
  rmSync(frames, { recursive: true });
}

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
for (const [path, picture] of Object.entries(pictures)) {
  if (!path.includes(only)) continue;
  const file = join(out, path);
  mkdirSync(dirname(file), { recursive: true });
  const density = Number(/@(\d)x\./.exec(path)?.[1] ?? picture.density ?? 2);
  writeFileSync(file, path.endsWith('.svg') ? svg(picture) : await png(page, picture, density));
  // Make the file a third smaller without changing a pixel.
  if (path.endsWith('.png')) execFileSync('optipng', ['-quiet', '-o5', '-strip', 'all', file]);
}
// The spinner is drawn apart from the loop, so the same filter is applied to its path here.
if ('assets/imgs/spinner.gif'.includes(only)) await spinner(page);
await browser.close();
