/*
 * Checks the retry button of the maintenance screen, with a fake configuration request in place of
 * the back end. `draw` creates the screen and returns its button, or null if there is none. The
 * stored `showAppReview` tells whether a retry got an answer, because the screen sets it only
 * then.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import type { AppConfiguration } from '@core/records/app-configuration';
import { showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { expect, test, vi } from 'vitest';
import { AppUnderMaintenanceComponent } from './app-under-maintenance.component';

async function draw(isInValidBrowser: boolean, checkAppUpdateVersion = vi.fn<() => Promise<AppConfiguration>>()) {
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ConfigurationApiService, useValue: { checkAppUpdateVersion } },
      { provide: LayoutService, useValue: { isDesktop: () => false } },
    ],
  });
  const fixture = TestBed.createComponent(AppUnderMaintenanceComponent);
  fixture.componentRef.setInput('isInValidBrowser', isInValidBrowser);
  await fixture.whenStable();
  return fixture.nativeElement.querySelector('ion-button') as HTMLElement | null;
}

test('a retry without an answer changes nothing, and the next one works', async () => {
  const ask = vi.fn<() => Promise<AppConfiguration>>().mockRejectedValueOnce(new Error('500')).mockResolvedValue({});
  const retry = await draw(false, ask);
  retry?.click();
  await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(1));
  // Let the failed request be handled completely before checking that nothing was stored.
  await new Promise((done) => setTimeout(done));
  expect(showAppReview.get()).toBeUndefined();
  retry?.click();
  // The answer `{}` has no `app_review`, and only an explicit `enable: false` would store "false".
  await vi.waitFor(() => expect(showAppReview.get()).toBe('true'));
});

test("offers no retry in a browser that can't run the app", async () => {
  expect(await draw(true)).toBeNull();
});
