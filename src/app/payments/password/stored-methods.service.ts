import { Injectable, inject } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { type SteppedFlow, hasStep } from '@core/names/payment-steps';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { DeviceIdentityService } from '@core/state/device-identity.service';
import { endPasswordFlow, startPasswordFlow } from '@core/session/password-flow';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SessionEndService } from '@core/session/session-end.service';
import { SetPasswordService } from '@core/session/set-password.service';
import { hasPassword, userPhone } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { expressSignInHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { PasswordConfirmationService } from '@shared/password/password-confirmation.service';

/**
 * Lets the user of a session without a password set or enter one. Only a full session can use stored cards and
 * accounts.
 */
@Injectable({ providedIn: 'root' })
export class StoredMethodsService {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly confirmation = inject(PasswordConfirmationService);
  private readonly country = inject(CountryService);
  private readonly device = inject(DeviceIdentityService);
  private readonly navigator = inject(NavigatorService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly setPassword = inject(SetPasswordService);

  /** Returns the phone number with which the user signs in once they have a password. */
  ownNumber(): string {
    return this.country.getClippedAccountNum(userPhone.get() ?? this.accounts.selectedAccountNumber());
  }

  /**
   * Sets the user's first password. Returns true if the session is a full one afterwards, so that the payment can
   * continue. Rejects if the back end refuses the password.
   */
  async setFirstPassword(userPassword: string, userFullName: string): Promise<boolean> {
    const deviceId = this.device.getDeviceId();
    const request = await this.setPassword.createBodyForSetPassword({ userPassword, userFullName, deviceId });
    // Record that the user is creating a password, so that their details are loaded again afterwards and the app
    // doesn't offer biometrics.
    startPasswordFlow();
    try {
      const isGiven = await this.confirmation.confirm(request, 'no-redirection', this.ownNumber());
      if (isGiven) this.purchase.markPasswordEntered();
      return isGiven;
    } finally {
      endPasswordFlow();
    }
  }

  /**
   * Lets the user of a session without a password use their stored cards. Users who have a password enter it and return
   * to the payment. Users who have none are asked to sign out and sign in again.
   */
  async useSavedCard(flow: SteppedFlow): Promise<void> {
    if (hasPassword.get() !== true) return this.popConfirmAlert();
    const page = this.routes.getPaymentRoute(hasStep(flow, 'heLogin') ? flow : 'factura', 'heLogin');
    await this.navigator.forward(page, expressSignInHandOver.of({ isRedirectionReq: true }));
  }

  private async popConfirmAlert(): Promise<void> {
    const isSure = await this.alerts.confirms({
      header: 'LOGOUT.TITLE',
      message: 'HE_LOGIN_PAGE.SESSION_TERMINATE',
      no: 'LOGOUT.CANCEL',
      yes: 'LOGOUT.OK',
    });
    if (isSure) await this.sessionEnd.clearSession();
  }
}
