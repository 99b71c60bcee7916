import { Directive, input } from '@angular/core';
import { keepFormat } from './typed-as.directive';
import { upTo } from './typed-digits';

/**
 * Makes a text field accept only digits, up to the given number of them. It replaces the attribute `maxlength`, with
 * which browsers would cut pasted codes before the app removes their blanks.
 *
 *     <input keldaOnlyNumber="6" />
 */
@Directive({ selector: 'input[keldaOnlyNumber]' })
export class KeldaOnlyNumberDirective {
  readonly keldaOnlyNumber = input(Infinity, {
    transform: (digits: number | string | null | undefined) => Number(digits) || Infinity,
  });

  constructor() {
    keepFormat(() => upTo(this.keldaOnlyNumber()));
  }
}
