import { Injectable, InjectionToken, inject } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { of } from 'rxjs';

export const COUNTRY_TEXTS = new InjectionToken<TranslationObject>('texts of the country');

/**
 * Provides the texts of the country, the only language of the app. They were loaded together with the page, so that no
 * text is ever shown as its key.
 */
@Injectable()
export class CountryTranslationLoader implements TranslateLoader {
  private readonly texts = inject(COUNTRY_TEXTS);

  getTranslation() {
    return of(textsByKey(this.texts));
  }
}

/**
 * Flattens the table of texts, so that each text is found only by its full key, such as "OFFLINE_SCREEN.TITLE". Back
 * ends sometimes send a text in place of a key, and a text like "COMPRAR" must not match a whole section of the table.
 */
export function textsByKey(table: TranslationObject, section = ''): TranslationObject {
  const texts: TranslationObject = {};
  for (const [name, entry] of Object.entries(table)) {
    if (typeof entry === 'object') Object.assign(texts, textsByKey(entry as TranslationObject, `${section}${name}.`));
    else texts[section + name] = entry;
  }
  return texts;
}
