/*
 * Compares the result of siteHeaders with the documentation, and checks how settings turn into the
 * script-src part of the policy.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { siteHeaders } from './site-headers';

test('docs/web.md lists the headers that the e2e tests run with', () => {
  const page = readFileSync('docs/web.md', 'utf8');
  // The line breaks and the four spaces make the page show each header on a line of its own, with
  // exactly this value.
  for (const [name, value] of Object.entries(siteHeaders({}))) expect(page).toContain(`\n    ${name}: ${value}\n`);
});

test('allows scripts only from the site itself and from the origins in its settings', () => {
  const scripts = (settings: Parameters<typeof siteHeaders>[0]) =>
    /script-src ([^;]*);/.exec(siteHeaders(settings)['Content-Security-Policy'])?.[1];
  // "/survey.js" and an empty address can't be parsed without a base, and an empty key adds no
  // server.
  expect(scripts({ medalliaScriptUrl: '/survey.js', zendeskScriptUrl: '', segmentWriteKey: '' })).toBe("'self'");
  // Addresses shrink to their origins, and shared.test appears once although two settings name it.
  // The order is that of the list in siteHeaders, not of this object.
  expect(
    scripts({
      webComponentScriptOrigins: ['https://components.test', 'https://shared.test'],
      allowedScriptOrigins: ['https://gateway.test'],
      zendeskScriptUrl: 'https://chat.test/snippet.js?key=1',
      medalliaScriptUrl: 'https://shared.test/onsite/embed.js',
      segmentWriteKey: 'key',
    }),
  ).toBe(
    "'self' https://components.test https://shared.test https://gateway.test https://chat.test https://cdn.segment.com",
  );
});
