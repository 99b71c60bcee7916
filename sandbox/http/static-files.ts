import { createHash } from 'node:crypto';
import { readFile, stat } from 'node:fs/promises';
import { extname, join, normalize } from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.ico': 'image/x-icon',
  '.webp': 'image/webp',
  '.mp3': 'audio/mpeg',
  '.woff2': 'font/woff2',
  '.woff': 'font/woff',
};
const compressed = /^(text|application)\/|svg/;
/** Matches file names that contain a hash of the content. */
const hashed = /-\w{8}\.(?:js|css)$/;

const encoders = {
  // Don't use the highest levels of compression: they take a hundred times as long and save one percent.
  br: (content: Buffer) => promisify(brotliCompress)(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } }),
  gzip: (content: Buffer) => promisify(gzip)(content),
};
type Encoding = keyof typeof encoders;

interface StoredFile {
  changed: number;
  content: Buffer;
  tag: string;
  encoded: Partial<Record<Encoding, Promise<Buffer>>>;
}

/**
 * Files of the build, read and compressed once for all sandboxes of the process. A file that a new build has changed is
 * read again.
 */
const files = new Map<string, StoredFile>();

/**
 * Serves the build as docs/web.md describes: compressed, with the site's headers, and with index.html for every address
 * of the app.
 */
export class StaticFiles {
  constructor(private readonly folder: string) {}

  async respond(request: Request, siteHeaders: Record<string, string>): Promise<Response> {
    const path = decodedPath(request.url);
    // Browsers request this file for pages that name no icon.
    if (path === '/favicon.ico') return new Response(null, { status: 204 });
    // Answer an address of the app with index.html, but not the address of a missing script. Only a known extension
    // marks a file, because an order's number in an address can contain a dot.
    const file = extname(path) in types ? path : '/index.html';
    const stored = await this.read(file);
    if (!stored) return new Response(`${file} is not in the build (npm run build)`, { status: 404 });

    const type = types[extname(file)];
    const headers = new Headers({
      ...siteHeaders,
      'content-type': type,
      'cache-control': hashed.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache',
      etag: stored.tag,
      vary: 'accept-encoding',
    });
    if (request.headers.get('if-none-match') === stored.tag) return new Response(null, { status: 304, headers });

    const accepted = request.headers.get('accept-encoding') ?? '';
    const encoding = (['br', 'gzip'] as const).find((name) => accepted.includes(name) && compressed.test(type));
    if (!encoding) return new Response(new Uint8Array(stored.content), { headers });
    headers.set('content-encoding', encoding);
    const body = await (stored.encoded[encoding] ??= encoders[encoding](stored.content));
    return new Response(new Uint8Array(body), { headers });
  }

  private async read(file: string): Promise<StoredFile | undefined> {
    const path = join(this.folder, normalize(file));
    try {
      const changed = (await stat(path)).mtimeMs;
      const known = files.get(path);
      if (known?.changed === changed) return known;
      const content = await readFile(path);
      const tag = `"${createHash('sha256').update(content).digest('base64url').slice(0, 16)}"`;
      const stored = { changed, content, tag, encoded: {} };
      files.set(path, stored);
      return stored;
    } catch {
      return undefined;
    }
  }
}

function decodedPath(url: string): string {
  const { pathname } = new URL(url);
  try {
    return decodeURIComponent(pathname);
  } catch {
    return pathname;
  }
}
