/*
 * Compares leave signals taken before and during the creation of a page, then moves on to a second
 * address.
 */
import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { expect, test } from 'vitest';
import { PageVisitService } from './page-visit.service';

@Component({ template: '' })
class AskingPage {
  /**
   * Read during construction, before the router reports the end of the navigation, so the getter
   * itself must notice the new address.
   */
  readonly page = inject(PageVisitService).leaveSignal;
}

test('a page that is still being created counts as the open page until another one opens', async () => {
  TestBed.configureTestingModule({ providers: [provideRouter([{ path: '**', component: AskingPage }])] });
  const former = TestBed.inject(PageVisitService).leaveSignal;
  const harness = await RouterTestingHarness.create();
  const { page } = await harness.navigateByUrl('/pay', AskingPage);
  expect([former.aborted, page.aborted]).toEqual([true, false]);
  // Both addresses match the same route, so the component is reused and the service's own router
  // listener ends the visit.
  await TestBed.inject(Router).navigateByUrl('/help');
  expect(page.aborted).toBe(true);
});
