import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { address, withQuery } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { AccountOffersService } from '@core/offers/account-offers.service';
import { OffersFailure } from '@core/offers/available-offers.service';
import type { OtherNumberRequest } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { NumberCheck } from '@core/records/offers';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';

const REFUSED = 'THIRDPARTY.ERROR_NUMBER_CHANGE';
const checkTypes = { recargas: 'recharge', compras: 'packets', packetsTopups: 'packetsTopups' } as const;

/** Checks the number of another line, and passes it to the page that asked for it. */
@Injectable({ providedIn: 'root' })
export class OtherNumberService {
  private readonly accountOffers = inject(AccountOffersService);
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly translate = inject(TranslateService);

  /**
   * Asks the back end whether the number can receive the purchase. If so, leaves the page. Otherwise returns the
   * reason, as a text or a translation key. If the user has left the page in the meantime, their own line stays
   * selected.
   */
  async submit(phoneNo: string, request: OtherNumberRequest, isInView: () => boolean): Promise<string | undefined> {
    const number = this.country.prependCountryCode(phoneNo);
    let answer: NumberCheck | undefined;
    try {
      answer = await this.reading.during(() => this.check(number, request));
    } catch {
      return REFUSED;
    }
    if (!answer || !isInView()) return undefined;
    const result = answer.data?.result;
    // The back end accepts the other line's number only if `value` is true. If `value` is false, `formattedValue` may
    // say why the number is refused. If no reason is given, return a general text.
    if (result?.value !== true) return (result?.value === false && result.formattedValue) || REFUSED;

    const notice = result.formattedValue || undefined;
    if (request.selectedPaymentFlowName !== 'packetsTopups') {
      request.onAccepted(phoneNo, notice);
      await this.navigator.backTo(request.previousRoute);
      return undefined;
    }
    const problem = await this.reading.during(() => this.showOffersOf(number));
    if (problem) return problem;
    if (!isInView()) {
      this.accountOffers.returnToOwnLine();
      return undefined;
    }
    this.accountOffers.setNotice(notice);
    await this.routes.navigateToComprar('firstTab');
    return undefined;
  }

  private check(number: string, { selectedPaymentFlowName }: OtherNumberRequest): Promise<NumberCheck | undefined> {
    const line = this.accounts.selectedAccountNumber();
    const path = withQuery(address`/api/v2.0/mobile/upselling/subscribers/${line}/status`, {
      type: checkTypes[selectedPaymentFlowName],
      targetmsisdn: number,
      _format: 'json',
    });
    return this.api.getData(this.api.appServer + path, {
      errorEvent: 'Check Msisdn',
      endpointLabel:
        '${serverUrl}/api/v2.0/mobile/upselling/subscribers/${msisdn}/status?type=${type}&targetmsisdn=${targetMsisdn}',
    });
  }

  /**
   * Makes the purchases page buy for another line. If that line's offers can't be loaded, the page stays with the
   * customer's own line, and the returned text says why.
   */
  private async showOffersOf(number: string): Promise<string | undefined> {
    try {
      await this.accountOffers.selectOtherLine(number);
      return undefined;
    } catch (failure) {
      return failure instanceof OffersFailure
        ? failure.errorMsg
        : this.translate.instant('ERROR_MESSAGES.AVAILABLE_OFFERS');
    }
  }
}
