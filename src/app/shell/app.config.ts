/*
 * Builds the list of providers with which Angular starts the app, from the settings, texts and
 * early answers that were gathered beforehand. Those three are handed on as injectable values, and
 * the settings also decide between browser and device behaviour and the language. Requests pass
 * the HTTP interceptors in the order of their list, so `HttpTokenInterceptor` sees a request
 * before `answerEarly` does, and `bypassCache` comes last.
 */
import { LocationStrategy } from '@angular/common';
import { FetchBackend, provideHttpClient, withInterceptors } from '@angular/common/http';
import {
  type ApplicationConfig,
  ErrorHandler,
  provideBrowserGlobalErrorListeners,
  provideZonelessChangeDetection,
} from '@angular/core';
import { RouteReuseStrategy, provideRouter, withDisabledInitialNavigation, withRouterConfig } from '@angular/router';
import { IonicRouteStrategy } from '@ionic/angular/ionic-route-strategy';
import { provideTranslateLoader, provideTranslateService } from '@ngx-translate/core';
import { SETTINGS, withAbsoluteAddresses } from '@core/settings';
import { providePlatform } from '@platform/provide-platform';
import { NumberedEntries } from './history/numbered-entries';
import { HttpTokenInterceptor } from './http/http-token-interceptor';
import { bypassCache } from './http/bypass-cache';
import { TopLevelRoutes } from './routes';
import { ChunkLoadErrorHandler } from './start/chunk-load-error-handler';
import { COUNTRY_TEXTS, CountryTranslationLoader } from './start/country-translation-loader';
import { EARLY_ANSWERS, answerEarly } from './start/early-answers';
import { provideIonic } from './start/ionic';
import { provideOfflineApp } from './start/service-worker';
import type { StartData } from './start/start-data';

/**
 * Asynchronous because the platform's providers must be awaited before the app can start.
 * `isBrowserBuild` is a text, so only exactly 'true' selects the browser, and any other value
 * counts as a device build.
 */
export async function appConfig({ settings, texts, answers }: StartData): Promise<ApplicationConfig> {
  // `useExisting` makes the router share the one instance of `NumberedEntries`, whereas `useClass`
  // would create a second one with its own state. The preference for reduced motion is read once,
  // so a change takes effect at the next start. The language is the country code in lower case,
  // such as "pa" for "PA".
  return {
    providers: [
      provideZonelessChangeDetection(),
      provideBrowserGlobalErrorListeners(),
      { provide: ErrorHandler, useClass: ChunkLoadErrorHandler },
      { provide: SETTINGS, useValue: withAbsoluteAddresses(settings, document.baseURI) },
      await providePlatform(settings.isBrowserBuild === 'true'),
      provideRouter(
        TopLevelRoutes,
        withRouterConfig({ onSameUrlNavigation: 'reload' }),
        // `FirstNavigation` starts the router once the session is restored.
        withDisabledInitialNavigation(),
      ),
      { provide: LocationStrategy, useExisting: NumberedEntries },
      { provide: RouteReuseStrategy, useClass: IonicRouteStrategy },
      provideIonic({
        // In device builds, let the framework handle Android's back button. By default, it does so only on real
        // devices, not on simulated ones.
        hardwareBackButton: settings.isBrowserBuild !== 'true',
        animated: !matchMedia('(prefers-reduced-motion: reduce)').matches,
      }),
      { provide: EARLY_ANSWERS, useValue: answers },
      provideHttpClient(withInterceptors([HttpTokenInterceptor, answerEarly, bypassCache])),
      FetchBackend,
      { provide: COUNTRY_TEXTS, useValue: texts },
      provideTranslateService({
        lang: settings.countryCode.toLowerCase(),
        loader: provideTranslateLoader(CountryTranslationLoader),
      }),
      provideOfflineApp(),
    ],
  };
}
