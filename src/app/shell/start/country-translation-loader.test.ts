import { TestBed } from '@angular/core/testing';
import {
  TranslateLoader,
  TranslateService,
  provideTranslateLoader,
  provideTranslateService,
} from '@ngx-translate/core';
import { expect, test } from 'vitest';
import { COUNTRY_TEXTS, CountryTranslationLoader } from './country-translation-loader';

test('shows a text of the back end unchanged if it equals the name of a group of translations', () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: COUNTRY_TEXTS, useValue: { COMPRAR: { TITLE: 'Compra tu paquete', MORE: { A: 'a' } } } },
      provideTranslateService({ loader: provideTranslateLoader(CountryTranslationLoader), lang: 'es' }),
    ],
  });
  expect(TestBed.inject(TranslateLoader)).toBeInstanceOf(CountryTranslationLoader);
  const texts = TestBed.inject(TranslateService);
  expect(['COMPRAR', 'COMPRAR.TITLE', 'COMPRAR.MORE.A'].map((key) => texts.instant(key))).toEqual([
    'COMPRAR',
    'Compra tu paquete',
    'a',
  ]);
});
