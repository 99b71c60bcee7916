/*
 * Builds a test bed in which HTTP, navigation, tracking and payment routes are replaced, then
 * creates the given component in it. The test drives the result through the returned functions: it
 * answers or fails the open request, presses buttons, and reads the text. Tracked events collect
 * in one array and navigation in one mock, so a test can compare both after each step. The
 * functions that act on the widget wait until it has settled, so they must be awaited.
 */
import type { Type } from '@angular/core';
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { vi } from 'vitest';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import type { CountryCode } from '@core/names/countries';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { SETTINGS } from '@core/settings';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';

interface Options {
  country?: CountryCode;
  account?: UserAccount;
  inputs?: Record<string, unknown>;
}

const line: UserAccount = { businessUnit: 'mobile', msisdn: '1' };

/** Creates a widget in the consumption tab, with a scripted back end. `went` records where its buttons lead. */
export async function testWidget(type: Type<unknown>, { country = 'SV', account = line, inputs = {} }: Options = {}) {
  const events: [event: string, properties: Record<string, unknown>][] = [];
  const went = vi.fn();
  // Makes a replacement for a navigation method. It records the place first and then the arguments
  // of the call: navigateToComprar('x') is recorded as went('purchases', 'x'). It returns a
  // promise, so callers can await it.
  const note =
    (place: string) =>
    async (...details: unknown[]) =>
      went(place, ...details);
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      provideTranslateService(),
      {
        provide: SETTINGS,
        useValue: {
          countryCode: country,
          appVersion: '4.0.0',
          isBrowserBuild: 'true',
          unaraServerUrl: '',
          legacyServerUrl: '',
        },
      },
      {
        provide: TrackingService,
        useValue: {
          segmentTrack: (event: string, fields: never) => events.push([event, fields]),
        },
      },
      { provide: BrowserService, useValue: { openBrowser: note('outside') } },
      { provide: NavController, useValue: { navigateForward: note('page') } },
      {
        provide: PaymentRoutesService,
        useValue: {
          navigateToComprar: note('purchases'),
          // Returns its text directly instead of recording a visit, because asking for a route
          // doesn't navigate.
          getPaymentRoute: (flow: string, step: string) => `${flow} ${step}`,
        },
      },
    ],
  });
  const router = TestBed.inject(Router);
  vi.spyOn(router, 'url', 'get').mockReturnValue('/movil/consumos?tab=2');
  // Recorded under the same name as NavController's forward navigation, so tests needn't know
  // which of the two a widget uses. String also turns a UrlTree into its address.
  vi.spyOn(router, 'navigateByUrl').mockImplementation(async (page) => went('page', String(page)));
  const webComponents = TestBed.inject(WebComponentDetailsService);
  vi.spyOn(webComponents, 'showDetailWebComponentBtnClick').mockImplementation(async ({ slug }) =>
    went('component', slug),
  );
  // Selected before the component is created, so that code which runs on creation already finds
  // the account.
  TestBed.inject(DataService).selectedAccount.set(account);

  const fixture = TestBed.createComponent(type);
  // Inputs are set before the first change detection, because reading a required input that has no
  // value throws.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const card: HTMLElement = fixture.nativeElement;
  const http = TestBed.inject(HttpTestingController);
  const settle = async () => {
    // A timer runs after the promise callbacks that are already queued, so these finish before the
    // wait for the fixture to become stable.
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  fixture.detectChanges();
  return {
    card,
    events,
    went,
    async answer(body: object) {
      // Matches a request to any address, but throws unless exactly one is open. A widget that
      // sends two requests at once can't be answered with this.
      http.expectOne(() => true).flush(body);
      await settle();
    },
    async fail(body: object = {}) {
      // The status 500 makes HttpClient report an error, while the body still reaches the code
      // that handles the failure.
      http.expectOne(() => true).flush(body, { status: 500, statusText: 'Error' });
      await settle();
    },
    async press(selector: string) {
      const button = card.querySelector<HTMLElement>(selector);
      // Fails with the card's text, which shows what state the widget was in when the button was
      // absent.
      if (!button) throw new Error(`No ${selector} in: ${card.textContent}`);
      button.click();
      await settle();
    },
    // Runs of white space become one space, so line breaks in a template don't matter. The pattern
    // also matches no-break spaces, so expected texts can use plain ones.
    text: () => card.textContent?.replace(/\s+/g, ' ').trim(),
  };
}
