import { Injectable, InjectionToken, inject } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { of } from 'rxjs';

export const COUNTRY_TEXTS = new InjectionToken<TranslationObject>('texts of the country');

/** The country's table came with the page, so that no text is ever shown as its key. No other language is set. */
@Injectable()
export class CountryTranslationLoader implements TranslateLoader {
  private readonly texts = inject(COUNTRY_TEXTS);

  getTranslation() {
    return of(this.texts);
  }
}
