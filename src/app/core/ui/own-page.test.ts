/*
 * Opens a page whose inner part is created only after the router reports another address, and
 * checks which name `ownPageName` gives that part. A signal outside the components lets the test
 * choose the moment of creation.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { expect, test, vi } from 'vitest';
import { ownPageName } from './own-page';

const isPartThere = signal(false);

@Component({ selector: 'kelda-part', template: '{{ name }}' })
class TestPart {
  protected readonly name = ownPageName();
}

@Component({ imports: [TestPart], template: '@if (isPartThere()) {<kelda-part />}' })
class TestPage {
  protected readonly isPartThere = isPartThere;
}

test('a component gets the name of the page that contains it, even if another page is already open', async () => {
  const routes = [{ path: 'movil', children: [{ path: 'facturación', component: TestPage }] }];
  TestBed.configureTestingModule({ providers: [provideRouter(routes)] });
  const { fixture, routeNativeElement } = await RouterTestingHarness.create('/movil/facturación?a=b');
  // Only the reported address changes. The route stays active, so the expected name can't come
  // from `Router.url`.
  vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue('/movil/facturaci%C3%B3n/pago');
  isPartThere.set(true);
  await fixture.whenStable();
  // Route segments are stored decoded, so the accent is compared as it is written in the route.
  expect(routeNativeElement?.textContent).toBe('facturación');
});
