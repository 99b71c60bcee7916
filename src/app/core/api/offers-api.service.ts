/*
 * Turns the selected account and the caller's choices into addresses, report names and payment
 * marks, and leaves the sending to `KeldaApiService`. Where a method takes no account number, it
 * reads the selected one at the call. The upselling paths go to the app back end, and the
 * additional internet packages to the content back end. Purchases carry a value from `paying`,
 * even the one that is sent as a GET request. Nothing is cached here, so each call sends a new
 * request.
 */
import { Injectable, inject } from '@angular/core';
import { AccountsService } from '../accounts/accounts.service';
import { getPriceValue } from '../format/values';
import { countryRules } from '../names/countries';
import type { PaymentMethodCode } from '../names/payments';
import { type PackagePurchase, additionalPurchaseOf } from '../payment/payment';
import type { StartedPayment } from '../payment/pending/pending-payments';
import type { AvailableLoans } from '../records/loans';
import type {
  AvailableOffers,
  InternetPackage,
  InternetPackageGroups,
  InternetPackageList,
  InternetPackagePurchase,
  RecipientForm,
  RecommendedOffer,
  ThirdPartyPackage,
} from '../records/offers';
import type { BalancePurchase, BalancePurchaseRequest } from '../records/orders';
import { SETTINGS } from '../settings';
import { address, withQuery } from './address';
import { paying } from './followed-payment';
import { KeldaApiService } from './kelda-api.service';
import { originalRecord } from './field-types';
import { ORDER_TIME_LIMIT } from './paying-request';
import { rejectBareRefusal } from './verdict';

/** Loads the offers and loans for a line, and makes purchases that need no order. */
@Injectable({ providedIn: 'root' })
export class OffersApiService {
  private readonly api = inject(KeldaApiService);
  /**
   * Additional packages use `cmsServerUrl` from here in every country, whereas `contentServer` of
   * the API client switches to the unified address in some.
   */
  private readonly settings = inject(SETTINGS);
  private readonly accounts = inject(AccountsService);

  /**
   * Loads the offers for an account or, with `targetMsisdn`, for another line for which the customer wants to buy.
   * Screens that show offers load them through `AvailableOffersService`.
   */
  getAvaliableOffersList(subscriberId: string, targetMsisdn?: string): Promise<AvailableOffers | undefined> {
    // The type comes from the selected account, not from `subscriberId`, so the two have to belong
    // together. Without a selected type, the path says 'home'.
    const type = this.accounts.selectedAccountType() ?? 'home';
    const path = address`/api/v2.0/${type}/upselling/subscribers/${subscriberId}/availableoffers?_format=json`;
    // The braces are literal text. The label goes into the report as it stands, so `endpoint`
    // doesn't vary with the customer's number.
    const label =
      '{DRUPAL_SERVER_URL_NI}/api/v2.0/{accountType}/upselling/subscribers/{accountNumber}/availableoffers?_format=json';
    // An empty `targetMsisdn` counts as none: `||` turns it into undefined, and the label then
    // omits the parameter as well.
    return this.api.getData(this.api.appServer + withQuery(path, { targetmsisdn: targetMsisdn || undefined }), {
      errorEvent: 'comprar_packages',
      endpointLabel: targetMsisdn ? `${label}&targetmsisdn={dataService.thirdPartyPaymentNumber}` : label,
    });
  }

  getThirdPartyPackage(): Promise<ThirdPartyPackage | undefined> {
    return this.api.getData(this.ownLine('thirdpartypurchase'), {
      errorEvent: 'third_party_purchase',
      endpointLabel:
        '{serverURL}/api/v2.0/mobile/upselling/subscribers/{accountNumber}/thirdpartypurchase?_format=json',
    });
  }

  getThirdPartyRecharge(): Promise<RecipientForm | undefined> {
    // A failure isn't reported here but still rejects the promise, so the caller has to handle it.
    return this.api.getData(this.ownLine('recipients'), { report: false });
  }

  /** Loads a package to recommend to a customer who is about to buy another one. */
  getRecommendedOffer(payment: PackagePurchase): Promise<RecommendedOffer | undefined> {
    // The account number comes from the payment, so a later change of the selected account doesn't
    // affect this request.
    const { selectedAccountNumber, packageInfo, productLabel } = payment;
    const path = withQuery(address`/api/v2.0/mobile/upselling/subscribers/${selectedAccountNumber}/profiling`, {
      _format: 'json',
      amount: getPriceValue(packageInfo, 'price'),
      offerId: packageInfo.offerId?.value ?? '',
      category: productLabel ?? '',
    });
    // Without an `endpointLabel`, a failure report has an empty text as its `endpoint`.
    return this.api.getData(this.api.appServer + path, { errorEvent: 'profiling' });
  }

  /** Loads the loans that the line can take. With `packageId`, loads only the loans that can pay for this package. */
  getAvailableLoans(
    paymentMethodName: PaymentMethodCode,
    packageId?: string | number,
  ): Promise<AvailableLoans | undefined> {
    const number = this.accounts.selectedAccountNumber();
    // `||` treats 0 and an empty text like a missing `packageId`. The label below makes the same
    // distinction, so keep both conditions alike.
    const path = withQuery(address`/api/v2.0/mobile/upselling/subscribers/${number}/availableloans`, {
      packageId: packageId || undefined,
      paymentMethodName,
      _format: 'json',
    });
    // The time limit of orders alone doesn't give a GET request an idempotency key. That would
    // take `pays`, which doesn't belong here because loading loans moves no money.
    const options = {
      errorEvent: 'comprar',
      timeout: ORDER_TIME_LIMIT,
      endpointLabel:
        '{serverURL}/api/v2.0/mobile/upselling/subscribers/{accountNumber}/availableloans' +
        `?${packageId ? 'packageId={packageId}&' : ''}paymentMethodName={paymentMethodName}&_format=json`,
    };
    // The check wraps the finished promise, so a rejection that it adds comes too late for the
    // failure report in `KeldaApiService`.
    return rejectBareRefusal(this.api.getData(this.api.appServer + path, options));
  }

  /** Buys a package without an order. It is paid from the line's balance, as a loan or with the next bill. */
  packagePurchaseSaldoPayment(
    body: BalancePurchaseRequest,
    purchase: { accountNumber: string; targetMsisdn: string; isLoan?: boolean } & StartedPayment,
  ): Promise<BalancePurchase | undefined> {
    // Both `false` and a missing `isLoan` leave `type` undefined.
    const path = withQuery(address`/api/v2.0/mobile/upselling/subscribers/${purchase.accountNumber}/acquiredoffers`, {
      type: purchase.isLoan ? 'loan' : undefined,
      targetMsisdn: purchase.targetMsisdn,
      _format: 'json',
    });
    const { payment, method, borrowed } = purchase;
    // `pays` also sets the time limit and accepts an empty answer, so neither needs an option
    // here. The caller may therefore get a record without any fields.
    const options = { errorEvent: 'saldo_buy_error', pays: paying({ payment, method, borrowed }) };
    return this.api.postData(this.api.appServer + path, body, options);
  }

  // Requests to the content back end for additional internet packages

  getInternetPackages(): Promise<InternetPackageGroups | undefined> {
    const number = this.accounts.selectedAccountNumber();
    return this.api.getData(
      this.settings.cmsServerUrl + address`/api/account/${number}/paquenorvos/0/2/0?_format=json`,
      {
        errorEvent: 'internet_packages',
        endpointLabel: '{DRUPAL_SERVER_URL}/api/account/{accountNumber}/paquenorvos/0/2/0?_format=json',
      },
    );
  }

  getInternetPackagesByList(): Promise<InternetPackageList | undefined> {
    const number = this.accounts.selectedAccountNumber();
    return this.api.getData(this.settings.cmsServerUrl + address`/nol/addons/${number}?_format=json`, {
      errorEvent: 'add_ons',
      endpointLabel: '{DRUPAL_SERVER_URL}/nol/addons/{accountNumber}?_format=json',
    });
  }

  /**
   * Buys the package for the selected account. Countries with the 'groups' kind send a POST
   * request with the package in the body, and the others a GET request with the package id in the
   * path.
   */
  buyInternetPackages(item: InternetPackage): Promise<InternetPackagePurchase | undefined> {
    const number = this.accounts.selectedAccountNumber();
    // Read the number once and create the mark before the branch, so that both kinds of purchase
    // are followed as payments and the address and payment agree on the account.
    const pays = paying({ payment: additionalPurchaseOf(item, number) });
    if (countryRules[this.settings.countryCode].additionalPackages === 'groups') {
      const path = '/api/account/paquenorvos/compra?_format=json';
      // Take the fields from the original record, because reading the answer may have changed
      // their types and the back end should get back what it wrote.
      const { packageId, recurrencyType, category, name, price } = originalRecord(item);
      // The back end has its own names for some fields: `packageId` is sent as `paqueteId`, `name`
      // as `paqueteName` and `recurrencyType` as `type`.
      const body = { paqueteId: packageId, type: recurrencyType, category, paqueteName: name, price };
      const options = { errorEvent: 'paquenorvos', endpointLabel: '{DRUPAL_SERVER_URL}' + path, pays };
      return this.api.postData(this.settings.cmsServerUrl + path, body, options);
    }
    // This GET request spends money. `pays` makes the API client treat it as a change, which
    // allows an idempotency key. Don't add `retries`, because each one would send the purchase
    // again. A missing `packageId` leaves the last part of the path empty.
    return this.api.getData(
      this.settings.cmsServerUrl + address`/nol/addons/${number}/${item.packageId ?? ''}?_format=json`,
      {
        errorEvent: 'internet_packages',
        pays,
        endpointLabel: '{DRUPAL_SERVER_URL}/nol/addons/{accountNumber}/{item.packageId}?_format=json',
      },
    );
  }

  /**
   * Builds an app back end address for the account selected at the time of the call. `what` is the
   * last part of the path, such as 'recipients'.
   */
  private ownLine(what: string): string {
    const number = this.accounts.selectedAccountNumber();
    const path = address`/api/v2.0/mobile/upselling/subscribers/${number}/${what}?_format=json`;
    return this.api.appServer + path;
  }
}
