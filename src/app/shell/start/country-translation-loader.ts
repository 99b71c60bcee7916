import { Injectable, InjectionToken, inject } from '@angular/core';
import type { TranslateLoader, TranslationObject } from '@ngx-translate/core';
import { of } from 'rxjs';

export const COUNTRY_TEXTS = new InjectionToken<TranslationObject>('texts of the country');

/** The country's table came with the page, so that no text is ever shown as its key. No other language is set. */
@Injectable()
export class CountryTranslationLoader implements TranslateLoader {
  private readonly texts = inject(COUNTRY_TEXTS);

  getTranslation() {
    return of(textsByKey(this.texts));
  }
}

/** Back ends send texts, too, where keys may stand: "COMPRAR" is one, and no section of the table. */
export function textsByKey(table: TranslationObject, section = ''): TranslationObject {
  const texts: TranslationObject = {};
  for (const [name, entry] of Object.entries(table)) {
    if (typeof entry === 'object') Object.assign(texts, textsByKey(entry as TranslationObject, `${section}${name}.`));
    else texts[section + name] = entry;
  }
  return texts;
}
