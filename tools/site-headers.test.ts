import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { siteHeaders } from './site-headers';

test('hosts read in docs/web.md what the flows run under', () => {
  const page = readFileSync('docs/web.md', 'utf8');
  for (const [name, value] of Object.entries(siteHeaders({}))) expect(page).toContain(`\n    ${name}: ${value}\n`);
});

test('scripts come from the site itself, and from where its settings say', () => {
  const scripts = (settings: Parameters<typeof siteHeaders>[0]) =>
    /script-src ([^;]*);/.exec(siteHeaders(settings)['Content-Security-Policy'])?.[1];
  expect(scripts({ medalliaScriptUrl: '/survey.js', zendeskScriptUrl: '', segmentWriteKey: '' })).toBe("'self'");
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
