/*
 * Checks the `srcset` that the directive writes for file names with several dots, without an
 * extension and with a bound address.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { KeldaSrcsetDirective } from './srcset.directive';

/**
 * The dot in the folder `v1.2` must not count as the start of an extension. A bound `src` is no
 * static attribute, so the directive finds no source and sets nothing.
 */
@Component({
  imports: [KeldaSrcsetDirective],
  template: `
    <img src="assets/imgs/close/button-cerrar.png" alt="" keldaSrcset />
    <img src="assets/v1.2/logo.light.png" alt="" keldaSrcset />
    <img src="assets/v1.2/logo" alt="" keldaSrcset />
    <img [src]="'later.png'" alt="" keldaSrcset />
  `,
})
class Pictures {}

test('adds the sharper variants of a picture to its srcset', () => {
  const page: HTMLElement = TestBed.createComponent(Pictures).nativeElement;
  expect([...page.querySelectorAll('img')].map((image) => image.getAttribute('srcset'))).toEqual([
    'assets/imgs/close/button-cerrar@2x.png 2x, assets/imgs/close/button-cerrar@3x.png 3x',
    'assets/v1.2/logo.light@2x.png 2x, assets/v1.2/logo.light@3x.png 3x',
    'assets/v1.2/logo@2x 2x, assets/v1.2/logo@3x 3x',
    null,
  ]);
});
