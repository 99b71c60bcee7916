import type { Settings } from '../src/app/core/settings';

/**
 * Settings that contain the addresses of external scripts, or the servers from which they come. The app adds these
 * scripts to its page.
 */
const scriptSettings = [
  'webComponentScriptOrigins',
  'allowedScriptOrigins',
  'faceTecScriptUrl',
  'zendeskScriptUrl',
  'medalliaScriptUrl',
] as const satisfies readonly (keyof Settings)[];

/**
 * Returns the HTTP headers that a web server must send with every file of a build. They depend on the deployment's
 * settings (see docs/web.md).
 */
export function siteHeaders(settings: Partial<Settings>): Record<string, string> {
  const named = scriptSettings.flatMap((name) => settings[name] ?? []);
  // The analytics library loads further scripts from this server, if the deployment has enabled them.
  if (settings.segmentWriteKey) named.push('https://cdn.segment.com');
  // Leave scripts whose address begins with "/" out of the list of allowed servers, because they are on the app's own
  // server.
  const origins = named.filter((address) => URL.canParse(address)).map((address) => new URL(address).origin);
  const scripts = ["'self'", ...new Set(origins)];
  // Allow WebAssembly for the FaceTec SDK, which scans faces and documents.
  if (settings.faceTecScriptUrl) scripts.push("'wasm-unsafe-eval'");
  return {
    'Content-Security-Policy': [
      `script-src ${scripts.join(' ')}`,
      "worker-src 'self' blob:",
      "object-src 'none'",
      "base-uri 'self'",
      "frame-ancestors 'none'",
    ].join('; '),
    'X-Content-Type-Options': 'nosniff',
    'Referrer-Policy': 'strict-origin',
    'Permissions-Policy': 'camera=(self), geolocation=(self), microphone=()',
  };
}
