import { Injectable, InjectionToken, inject } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { of } from 'rxjs';

export const COUNTRY_TEXTS = new InjectionToken<TranslationObject>('texts of the country');

/**
 * Provides the country's texts, which were loaded with the page so that no text is ever shown as its key. The app has
 * no other language.
 */
@Injectable()
export class CountryTranslationLoader implements TranslateLoader {
  private readonly texts = inject(COUNTRY_TEXTS);

  getTranslation() {
    return of(textsByKey(this.texts));
  }
}

/**
 * Flattens the nested table into full keys. Back ends also send plain texts instead of keys, and a text like "COMPRAR"
 * must not match a section of the table.
 */
export function textsByKey(table: TranslationObject, section = ''): TranslationObject {
  const texts: TranslationObject = {};
  for (const [name, entry] of Object.entries(table)) {
    if (typeof entry === 'object') Object.assign(texts, textsByKey(entry as TranslationObject, `${section}${name}.`));
    else texts[section + name] = entry;
  }
  return texts;
}
