import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LinkSharing } from '@platform/link-sharing';
import { AccountsService } from '@core/accounts/accounts.service';
import { address } from '@core/api/address';
import { failureText } from '@core/api/failure-text';
import { KeldaApiService } from '@core/api/kelda-api.service';
import type { BusAlert } from '@core/events/bus-messages';
import { productIdOf } from '@core/offers/linked-offer';
import type { OfferLink, OfferProduct } from '@core/records/offers';
import { ReadingService } from '@core/ui/reading.service';
import { OfferReports } from './offer-reports.service';

@Injectable({ providedIn: 'root' })
export class OfferLinkService {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly reading = inject(ReadingService);
  private readonly reports = inject(OfferReports);
  private readonly sharing = inject(LinkSharing);
  private readonly translate = inject(TranslateService);

  /**
   * Requests a link to the offer and shares it. Returns the message to show, or undefined if the session has ended
   * meanwhile.
   */
  async share(product: OfferProduct, category: string): Promise<BusAlert | undefined> {
    this.reports.shared(product);
    const request = this.reading.during(() => this.generateOfferLink(product, category));
    const isShared = this.sharing.share(request.then(linkOf)).then(
      () => true,
      () => false,
    );
    let answer: OfferLink | undefined;
    try {
      answer = await request;
    } catch (failure) {
      return { type: 'error', message: this.translate.instant(failureText(failure)) };
    }
    if (!answer) return undefined;
    const { link, message } = answer.data ?? {};
    const text = message?.value;
    if (!link) return { type: 'error', message: text || this.translate.instant(failureText(undefined)) };
    if (await isShared) return { type: 'success', message: text || link };
    // Show the link on the page if the device can neither share nor copy it.
    return { type: 'info', message: 'Comparte este enlace:', link: { linkUrl: link, linkText: link } };
  }

  private generateOfferLink(product: OfferProduct, category: string): Promise<OfferLink | undefined> {
    const type = this.accounts.selectedAccountType() === 'mobile' ? 'mobile' : 'home';
    const subscriber = this.accounts.getSubscriberId(this.accounts.selectedAccountNumber());
    const path = address`/api/v2.0/${type}/deeplinks/subscribers/${subscriber}/link?_format=json`;
    const body = { category, productId: String(productIdOf(product)), type: 'packets' };
    return this.api.postData(this.api.appServer + path, body, { errorEvent: 'payment subscriptions' });
  }
}

function linkOf(answer: OfferLink | undefined): string {
  const link = answer?.data?.link;
  if (!link) throw new Error('The answer contains no link');
  return link;
}
