import { Directive } from '@angular/core';
import { keepForm } from './typed-as.directive';
import { digitsOf } from './typed-digits';

/** A text field that only ever holds digits. */
@Directive({ selector: 'input[keldaOnlyNumber]' })
export class KeldaOnlyNumberDirective {
  constructor() {
    keepForm(() => digitsOf);
  }
}
