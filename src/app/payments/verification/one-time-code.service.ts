import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { originalRecord } from '@core/api/field-types';
import { ORDER_TIME_LIMIT } from '@core/api/paying-request';
import { requireNotRefused } from '@core/api/verdict';
import { moneyOf } from '@core/format/money';
import { costForRequest } from '@core/payment-flow/price';
import type { DirectVerification, OrderVerification, TransferVerification } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { CodeTemplate } from '@core/records/orders';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { norvoMoneyPayerAccount, userUUID } from '@core/storage/stored-keys';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { LayoutService } from '@core/ui/layout.service';

/** Requests one-time codes that confirm a payment. The back end sends them to the paying line or wallet account. */
@Injectable({ providedIn: 'root' })
export class OneTimeCodeService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly device = inject(DeviceIdentityService);
  private readonly layout = inject(LayoutService);
  private readonly webComponents = inject(WebComponentDetailsService);

  /**
   * Opens the remote component that asks for the one-time code of a purchase from the balance. Its answer arrives as
   * the event "OTP_FINISHED".
   */
  async openCodePage({ payment, details }: DirectVerification): Promise<void> {
    const { script, tagHtml, slug, feature } = details.config?.otpWc ?? {};
    const { creationChannel, creationChannelType } = this.device.getTraceObject();
    await this.webComponents.showDetailWebComponentBtnClick(
      { scriptUrl: script, tagHtml, slug, title: '' },
      {
        uuid: userUUID.get(),
        channel: creationChannel,
        channelType: creationChannelType,
        platform: this.layout.getPlatform(),
        contactMediumType: 'sms',
        contactMediumValue: payment.selectedAccountNumber,
        showScreenConfirm: false,
        showContactList: false,
        feature,
      },
    );
  }

  /**
   * Sends a one-time code to the paying line, and returns the texts of the dialog that asks for it. Returns undefined
   * if the request was dropped because the session has ended.
   */
  sendCode(verification: DirectVerification | TransferVerification, again = false): Promise<CodeTemplate | undefined> {
    const body = verification.by === 'transfer' ? transferMessage(verification) : this.purchaseMessage(verification);
    return this.request(verification.payment.selectedAccountNumber, body, again);
  }

  /**
   * Sends a one-time code for a payment with the operator's wallet. The code goes to the paying wallet account if the
   * customer has named one, otherwise to the line.
   */
  sendWalletCode(verification: OrderVerification, again = false): Promise<CodeTemplate | undefined> {
    const { payment, method, order, payerAccount } = verification;
    // Prefer the wallet account that the order names to the stored one, because the order may have been created in
    // another browser or by an earlier version of the app.
    const known = payerAccount ?? (order.data['payerAccount']?.value || norvoMoneyPayerAccount.get());
    const payer = factsOfMethod(method).asksPayer && known ? String(known) : undefined;
    const body = { templateId: originalRecord(order.config.confirmation)?.otpTemplateId };
    return this.request(payer ?? payment.selectedAccountNumber, body, again);
  }

  private purchaseMessage({ payment, details }: DirectVerification) {
    const targetmsisdn = this.country.getClippedAccountNum(payment.selectedAccountNumber);
    const params = { amount: costForRequest(payment, details, this.money), targetmsisdn };
    return { templateId: originalRecord(details.config)?.otpTemplateId, params };
  }

  /** Requests a one-time code. Rejects if none was sent, so that the page doesn't ask the customer for it. */
  private async request(account: string, body: object, again: boolean): Promise<CodeTemplate | undefined> {
    const base = this.api.serverOf('payments');
    const url = base + address`/api/v2.0/mobile/otp/subscribers/${account}/code?_format=json`;
    const answer = await this.api.postData<CodeTemplate>(url, body, {
      errorEvent: again ? 'securetransferform_re_send_token' : 'securetransferform_send_token',
      endpointLabel: '{hostName}/api/v2.0/mobile/otp/subscribers/{accountNumber}/code?_format=json',
      withToken: !again,
      timeout: ORDER_TIME_LIMIT,
    });
    return requireNotRefused(answer);
  }
}

function transferMessage({ payment, order }: TransferVerification) {
  const params = { amount: payment.enteredAmount, targetmsisdn: payment.targetMsisdn };
  return { templateId: originalRecord(order.config?.confirmation)?.otpTemplateId, params };
}
