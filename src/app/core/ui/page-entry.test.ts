/*
 * Takes a guarded page through several visits and reads the rendered text to see whether the step
 * or its parent opened. Data arrive first through the navigation itself, and later from the map
 * that open instances of the page fill.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { expect, test } from 'vitest';
import { HandOver, NavigatorService } from './navigator.service';
import { opensWith, pageData } from './page-entry';

const amountHandOver = new HandOver<{ amount: number }>();

@Component({ template: '{{ given().amount }}' })
class StepPage {
  readonly given = pageData(amountHandOver);
}
@Component({ template: 'tab' })
class TabPage {}

test('opens a page with its data, also on the way back, and the parent page if they are missing', async () => {
  let isOver = false;
  // The guard calls `unless` anew whenever it has found data, so it sees the current value of
  // `isOver`.
  const canActivate = [opensWith(amountHandOver, { unless: () => isOver })];
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'compras', component: TabPage },
        { path: 'compras/verificar', canActivate, component: StepPage },
      ]),
    ],
  });
  const harness = await RouterTestingHarness.create('/compras');
  const router = TestBed.inject(Router);
  const shown = async (going: Promise<unknown>) => {
    await going;
    await harness.fixture.whenStable();
    return harness.routeNativeElement?.textContent;
  };
  const page = '/compras/verificar';
  // The guard runs before the navigation ends, so it finds the 5 among the data for the page that
  // is being opened.
  expect(await shown(TestBed.inject(NavigatorService).forward(page, amountHandOver.of({ amount: 5 })))).toBe('5');

  // Keep a second instance of the page, as the framework does with a page when the next one opens above it.
  const kept = TestBed.createComponent(StepPage);
  // This destroys the router's instance, but the stored data stay, because the kept instance
  // registered its signal last.
  await shown(router.navigateByUrl('/compras'));
  // Nothing is handed over here. The guard cuts off the query and finds the 5 under
  // `/compras/verificar`.
  expect(await shown(router.navigateByUrl(`${page}?by=button`))).toBe('5');
  await shown(router.navigateByUrl('/compras'));
  isOver = true;
  expect(await shown(router.navigateByUrl(page))).toBe('tab');
  isOver = false;
  kept.destroy();
  expect(await shown(router.navigateByUrl(page))).toBe('tab');
  // Without data, the guard cuts the path at its last slash, which turns `/compras/verificar` into
  // `/compras`.
  expect(router.url).toBe('/compras');
});
