/*
 * Renders the fingerprint component with a stubbed script loader and checks, for each link, which
 * elements appear and how often a script is requested.
 */
import { TestBed } from '@angular/core/testing';
import { DynamicScriptLoaderService } from '@core/browser/dynamic-script-loader.service';
import { SETTINGS } from '@core/settings';
import { expect, test, vi } from 'vitest';
import { DeviceFingerprintComponent } from './device-fingerprint.component';

// The third link starts with the allowed origin as text, but its whole origin differs, so nothing
// loads.
test.each([
  ['https://gateway.test/fp/clear.gif?id=1', ['IMG'], 0],
  ['https://gateway.test/fp/tags.js?id=1', ['IFRAME'], 1],
  ['https://gateway.test.evil.test/fp/tags.js', [], 0],
  ['javascript:run()', [], 0],
  [undefined, [], 0],
])('loads only links of the payment gateway: %s', async (link, elements, scripts) => {
  // Even with `loaded: false` the iframe is expected, because the component ignores the loader's
  // result.
  const load = vi.fn().mockResolvedValue([{ loaded: false }]);
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: { allowedScriptOrigins: ['https://gateway.test'] } },
      { provide: DynamicScriptLoaderService, useValue: { load } },
    ],
  });
  const fixture = TestBed.createComponent(DeviceFingerprintComponent);
  fixture.componentRef.setInput('link', link);
  await fixture.whenStable();
  // The frame is set only after the awaited script load, so its rendering may need another wait.
  await fixture.whenStable();
  expect([...fixture.nativeElement.children].map(({ tagName }) => tagName)).toEqual(elements);
  expect(load).toHaveBeenCalledTimes(scripts);
});
