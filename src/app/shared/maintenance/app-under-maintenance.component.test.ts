import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { SurveyService } from '@core/analytics/survey.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { EventsService } from '@core/events/events.service';
import type { AppConfiguration } from '@core/records/app-configuration';
import { isSiteUnderMaintenance, showAppReview } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { expect, test } from 'vitest';
import { AppUnderMaintenanceComponent } from './app-under-maintenance.component';

const failure = new Error('500');

test.each<[string, AppConfiguration | Error, boolean, string | undefined]>([
  ['is over', { maintenance: { enable: false } }, true, 'true'],
  ['is over, without reviews', { app_review: { enable: false } }, true, 'false'],
  ['goes on', { maintenance: { enable: true } }, false, 'true'],
  ['is not known', failure, false, undefined],
])('a retry while the maintenance %s', async (_, answer, isOver, review) => {
  isSiteUnderMaintenance.set('true');
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      {
        provide: ConfigurationApiService,
        useValue: { checkAppUpdateVersion: async () => (answer === failure ? Promise.reject(failure) : answer) },
      },
      { provide: LayoutService, useValue: { isDesktop: () => false } },
      { provide: LoadingService, useValue: { during: (_tag: string, work: () => unknown) => work() } },
      { provide: SurveyService, useValue: { updateMedaliaMaintainanceMode: () => undefined } },
    ],
  });
  const told: string[] = [];
  TestBed.inject(EventsService).subscribe('toggleUnderMaintenance', ({ status }) => told.push(`over: ${status}`));
  const fixture = TestBed.createComponent(AppUnderMaintenanceComponent);
  fixture.componentRef.setInput('onDismiss', () => told.push('dismissed'));
  await fixture.whenStable();

  fixture.nativeElement.querySelector('ion-button').click();
  await new Promise((done) => setTimeout(done));
  expect(told).toEqual(isOver ? ['over: true', 'dismissed'] : []);
  expect(isSiteUnderMaintenance.get()).toBe(isOver ? 'false' : 'true');
  expect(showAppReview.get()).toBe(review);
});
