import { Directive, input } from '@angular/core';
import { keepFormat } from './typed-as.directive';
import { upTo } from './typed-digits';

/**
 * Makes a text field accept only digits, up to this number of them. With a `maxlength`, browsers would cut copied codes
 * before their blanks are removed.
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
