/*
 * Checks which page receives the data that `NavigatorService.forward` passes along. The tests use
 * the real router with an empty component for every path, and a `NavController` that only hands
 * the path and options on to `navigateByUrl`. Data are read back with the same `HandOver` object
 * that wrapped them, here `card`.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationStart, Router, provideRouter } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { beforeEach, expect, test } from 'vitest';
import { HandOver, NavigatorService } from './navigator.service';

@Component({ template: '' })
class PageStub {}

const card = new HandOver<{ cvv: string }>();
let navigator: NavigatorService;

beforeEach(() => {
  // The router takes the first route that matches, so `closed` has to come before `**` for its
  // guard to refuse the navigation.
  TestBed.configureTestingModule({
    providers: [
      provideRouter([
        { path: 'closed', component: PageStub, canActivate: [() => false] },
        { path: '**', component: PageStub },
      ]),
      {
        provide: NavController,
        useFactory: () => {
          const router = TestBed.inject(Router);
          return { navigateForward: (path: string, options: object) => router.navigateByUrl(path, options) };
        },
      },
    ],
  });
  navigator = TestBed.inject(NavigatorService);
});

test('passes data only to the page for which they are meant', async () => {
  await navigator.forward('/verificar', card.of({ cvv: '123' }));
  expect(navigator.received(card)).toEqual({ cvv: '123' });
  expect(navigator.received(new HandOver())).toBeUndefined();
  expect(JSON.stringify(history.state ?? {})).not.toContain('123');

  await navigator.forward('/otra');
  expect(navigator.received(card)).toBeUndefined();
});

test('passes data to a page that replaces another one', async () => {
  await navigator.forward('/a');
  const router = TestBed.inject(Router);
  const turned = new Promise((done) => {
    const turning = router.events.subscribe((event) => {
      if (!(event instanceof NavigationStart)) return;
      // Unsubscribe before going forward, because that navigation emits a `NavigationStart` too
      // and would start yet another one.
      turning.unsubscribe();
      done(navigator.forward('/verificar', card.of({ cvv: '123' })));
    });
  });
  // The navigation to `/verificar` begins while the one to `/b` is still starting and supersedes
  // it, so `/b` never becomes the open page.
  await Promise.all([router.navigateByUrl('/b'), turned]);
  expect([router.url, navigator.received(card)]).toEqual(['/verificar', { cvv: '123' }]);
});

test('keeps the data of the shown page when a navigation is refused', async () => {
  await navigator.forward('/verificar', card.of({ cvv: '123' }));
  await navigator.forward('/closed');
  expect(navigator.received(card)).toEqual({ cvv: '123' });
});
