import { Directive, input } from '@angular/core';
import { keepForm } from './typed-as.directive';
import { upTo } from './typed-digits';

/**
 * A text field that only ever holds digits, and no more than it says: with a `maxlength`, browsers would cut copied codes
 * before their blanks are gone.
 *
 *     <input keldaOnlyNumber="6" />
 */
@Directive({ selector: 'input[keldaOnlyNumber]' })
export class KeldaOnlyNumberDirective {
  readonly keldaOnlyNumber = input(Infinity, {
    transform: (digits: number | string | null | undefined) => Number(digits) || Infinity,
  });

  constructor() {
    keepForm(() => upTo(this.keldaOnlyNumber()));
  }
}
