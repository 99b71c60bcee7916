import type { Settings } from '../src/app/core/settings';

/** The settings that name scripts of others, or their origins. The app adds them to its own page. */
const scriptSettings = [
  'webComponentScriptOrigins',
  'allowedScriptOrigins',
  'faceTecScriptUrl',
  'zendeskScriptUrl',
  'medalliaScriptUrl',
] as const satisfies readonly (keyof Settings)[];

/** What a web server sends along with every file of a build, by the settings of the deployment (see docs/web.md). */
export function siteHeaders(settings: Partial<Settings>): Record<string, string> {
  const named = scriptSettings.flatMap((name) => settings[name] ?? []);
  // The analytics library fetches there what a deployment has switched on.
  if (settings.segmentWriteKey) named.push('https://cdn.segment.com');
  // An address that begins with "/" is the site's own.
  const origins = named.filter((address) => URL.canParse(address)).map((address) => new URL(address).origin);
  const scripts = ["'self'", ...new Set(origins)];
  // The kit that scans faces and documents.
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
