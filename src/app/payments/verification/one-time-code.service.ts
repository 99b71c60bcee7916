import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address } from '@core/api/address';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { asItCame } from '@core/api/one-kind';
import { ORDER_TIME_LIMIT } from '@core/api/paying-request';
import { requireNotRefused } from '@core/api/verdict';
import { moneyOf } from '@core/format/money';
import { costAsTold } from '@core/payment-flow/price';
import type { DirectVerification, OrderVerification, TransferVerification } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { CodeTemplate } from '@core/records/orders';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { norvoMoneyPayerAccount, userUUID } from '@core/storage/stored-keys';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { LayoutService } from '@core/ui/layout.service';

/** What the user confirms with a code sent to the paying line. */
@Injectable({ providedIn: 'root' })
export class OneTimeCodeService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly device = inject(DeviceIdentityService);
  private readonly layout = inject(LayoutService);
  private readonly webComponents = inject(WebComponentDetailsService);

  /** From the balance: a page of its own asks for the code, and tells it by "OTP_FINISHED". */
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

  /** Has a code sent to the paying line, and says how it is asked for. Nothing when the request was dropped. */
  sendCode(given: DirectVerification | TransferVerification, again = false): Promise<CodeTemplate | undefined> {
    const body = given.by === 'transfer' ? transferMessage(given) : this.purchaseMessage(given);
    return this.request(given.payment.selectedAccountNumber, body, again);
  }

  /** The same for the operator's wallet. A bill may be paid by another account than the line's own. */
  sendWalletCode(given: OrderVerification, again = false): Promise<CodeTemplate | undefined> {
    const { payment, method, order, payerAccount } = given;
    // Another browser, or an earlier version, may have made the order.
    const known = payerAccount ?? (order.data['payerAccount']?.value || norvoMoneyPayerAccount.get());
    const payer = factsOfMethod(method).asksPayer && known ? String(known) : undefined;
    const body = { templateId: asItCame(order.config.confirmation)?.otpTemplateId };
    return this.request(payer ?? payment.selectedAccountNumber, body, again);
  }

  private purchaseMessage({ payment, details }: DirectVerification) {
    const targetmsisdn = this.country.getClippedAccountNum(payment.selectedAccountNumber);
    const params = { amount: costAsTold(payment, details, this.money), targetmsisdn };
    return { templateId: asItCame(details.config)?.otpTemplateId, params };
  }

  /** Nobody is asked for a code that wasn't sent. */
  private async request(account: string, body: object, again: boolean): Promise<CodeTemplate | undefined> {
    const base = this.api.serverOf('payments');
    const url = base + address`/api/v2.0/mobile/otp/subscribers/${account}/code?_format=json`;
    const sending = this.api.postData<CodeTemplate>(url, body, {
      errorEvent: again ? 'securetransferform_re_send_token' : 'securetransferform_send_token',
      endpointLabel: '{hostName}/api/v2.0/mobile/otp/subscribers/{accountNumber}/code?_format=json',
      withToken: !again,
      timeout: ORDER_TIME_LIMIT,
    });
    return requireNotRefused(await answerOf(sending));
  }
}

function transferMessage({ payment, order }: TransferVerification) {
  const params = { amount: payment.enteredAmount, targetmsisdn: payment.targetMsisdn };
  return { templateId: asItCame(order.config?.confirmation)?.otpTemplateId, params };
}
