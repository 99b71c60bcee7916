import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { MemoryStore, testSession } from '@core/session/testing/test-session';
import { RELOAD_PAGE } from '../start/chunk-load-error-handler';
import { SessionWatch } from './session-watch.service';

test.each([
  ['a sign-out', { key: null }],
  ["somebody else's sign-in", { key: 'userUUID', oldValue: 'u1', newValue: 'u2' }],
])('%s in another browser tab ends the session of this one, but does not reload a sign-in page', (_, change) => {
  const token = () => TestBed.inject(LiveTokensService).idToken;
  // Returns the session's token at the moment of the reload. The token must be empty by then, because answers to the
  // old session's requests may arrive until the page has reloaded.
  const reloadPage = vi.fn(() => token()());
  TestBed.configureTestingModule({
    providers: [testSession({}, new MemoryStore()), { provide: RELOAD_PAGE, useValue: reloadPage }],
  });
  TestBed.inject(SessionWatch).begin();
  const changeElsewhere = () => window.dispatchEvent(new StorageEvent('storage', change));

  changeElsewhere();
  expect(reloadPage).not.toHaveBeenCalled();
  token().set('id');
  changeElsewhere();
  expect(reloadPage).toHaveReturnedWith('');
});
