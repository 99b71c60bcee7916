import { expect, test } from 'vitest';
import { updateNotice } from './update-notices';

const rules = (minimum?: string, latest?: string, enable = true) => ({ enable, minimum, latest });

test.each([
  ['3.10.2', rules('3.9.15', '3.10.2'), undefined, undefined],
  ['3.9.5', rules('3.9.15', '3.10.0'), undefined, 'mandatory'],
  ['3.9.5', rules('3.9.0', '3.10.0'), undefined, 'optional'],
  ['3.9.5', rules('3.9.0', '3.10.0'), '395', undefined],
  // The user postponed an update in version 3.9.5, and now uses version 3.9.7. The update is offered again, because the
  // minimum has risen above 3.9.5.
  ['3.9.7', rules('3.9.6', '3.10.0'), '395', 'optional'],
  ['3.9.5', rules('3.9.6', '3.10.0'), '395', 'mandatory'],
  // The stored digits "3100" mean version 3.10.0, which is older than the minimum, although 3100 is more than 400.
  ['4.0.0', rules('4.0.0', '4.1.0'), '3100', 'optional'],
  ['4.0.0', rules('3.10.0', '4.1.0'), '3100', undefined],
  ['3.12.0', rules('3.10.0', '3.13.0'), '3910', 'optional'],
  ['3.10', rules('3.10.0', '3.10.0'), undefined, undefined],
  ['1.0.0', rules('3.0.0', '3.0.0', false), undefined, undefined],
  ['1.0.0', rules(), undefined, undefined],
])(
  'version %s with the rules %o, postponed at %s, shows the message %s',
  (version, versionRules, postponedAt, notice) => {
    expect(updateNotice(versionRules, version, postponedAt)).toBe(notice);
  },
);
