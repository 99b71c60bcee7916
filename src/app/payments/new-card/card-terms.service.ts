/*
 * Shows the card terms in the way that the country's rules name: the configured site, the app's
 * own page, or a text from the back end in a modal. The text is the only way that needs a request,
 * and it falls back to the app's page.
 */
import { Injectable, inject } from '@angular/core';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { listOf } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { SETTINGS } from '@core/settings';
import { ReadingService } from '@core/ui/reading.service';
import { ModalsService } from '@core/ui/modals.service';

/** Opens the terms and conditions for paying by card. */
@Injectable({ providedIn: 'root' })
export class CardTermsService {
  private readonly api = inject(ConfigurationApiService);
  private readonly browser = inject(BrowserService);
  private readonly reading = inject(ReadingService);
  private readonly modals = inject(ModalsService);
  private readonly settings = inject(SETTINGS);

  async open(): Promise<void> {
    const { countryCode, termsUrl } = this.settings;
    switch (countryRules[countryCode].cards.terms) {
      case 'site':
        return this.browser.openWebviewTermsConditions(termsUrl);
      case 'page':
        return this.browser.openTermsandConditions();
      case 'text':
        return this.openText();
    }
  }

  /** Shows the terms that the back end sends. If it sends none, the app's own page opens. */
  async openText(): Promise<void> {
    // A failed request becomes undefined, so it takes the same path as an answer without terms.
    const answer = await this.reading.during(() => this.api.getTermsConditions()).catch(() => undefined);
    // Only the first entry of the answer is used.
    const terms = listOf(answer)[0]?.data;
    if (!terms) return this.browser.openTermsandConditions();
    // Loaded on demand, and only once there are terms to show, so the other ways never fetch this
    // component.
    const { TermsConditionsComponent } = await import('@shared/terms-conditions/terms-conditions.component');
    await this.modals.open({
      component: TermsConditionsComponent,
      componentProps: { terms },
      htmlAttributes: { 'aria-label': 'Términos y condiciones' },
    });
  }
}
