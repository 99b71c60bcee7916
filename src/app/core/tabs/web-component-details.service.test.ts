/*
 * Opens remote components through the real router, whose wildcard route accepts any path, and
 * compares the resulting address with the expected one. The script's address must reach the next
 * page through the navigator service instead of the URL. Each test calls `setUp` before it
 * navigates.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { expect, test } from 'vitest';
import { SETTINGS } from '../settings';
import { NavigatorService } from '../ui/navigator.service';
import { WebComponentDetailsService, componentHandOver } from './web-component-details.service';

@Component({ template: '' })
class AnyPage {}

const component = { scriptUrl: 'https://norvo.example/otp.js', title: 'Código', tagHtml: 'wc-otp', slug: 'otp' };
/**
 * The router encodes `ó` as its two UTF-8 bytes, C3 and B3. These parameters come last because the
 * service spreads the caller's parameters first.
 */
const query = 'title=C%C3%B3digo&tagHtml=wc-otp&slug=otp';

function setUp() {
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: SETTINGS, useValue: { countryCode: 'BO', appVersion: '3.2.0' } },
    ],
  });
  // Create the service before the navigation, so that it receives the data that the navigation hands over.
  TestBed.inject(NavigatorService);
  return { details: TestBed.inject(WebComponentDetailsService), router: TestBed.inject(Router) };
}

// In the first row `detalles` takes the place of `datos`, while in the second it is appended to
// the whole path, so that the check stays the parent.
test.each([
  ['/movil/saldos/datos', '/movil/saldos/detalles'],
  ['/movil/Compras/paquete-verificar', '/movil/Compras/paquete-verificar/detalles'],
])('a component opened from %s has the address %s, which does not contain its script', async (from, page) => {
  const { details, router } = setUp();
  await router.navigateByUrl(from);
  await details.showDetailWebComponentBtnClick(component, { feature: 'saldo' });
  expect(router.url).toBe(`${page}?feature=saldo&isFromBtn=true&${query}`);
  expect(TestBed.inject(NavigatorService).received(componentHandOver)).toEqual({ scriptUrl: component.scriptUrl });
});

test('opens a component of the identity verification below the profile', async () => {
  const { details, router } = setUp();
  await details.showProfileWebComponent(component);
  expect(router.url).toBe(`/perfil/detalles?isForProfile=true&${query}`);
});
