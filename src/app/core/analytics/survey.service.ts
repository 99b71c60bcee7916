import { Injectable, inject } from '@angular/core';
import { SurveySdk } from '@platform/external-sdks';
import { AccountsService } from '../accounts/accounts.service';
import { loadScripts } from '../browser/dynamic-script-loader.service';
import { DataService } from '../state/data.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { decodeIdToken } from '../state/id-token';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { idToken, isSiteUnderMaintenance, surveyScreenName, userUUID } from '../storage/stored-keys';
import { PageService } from '../ui/page.service';
import { NeverFails } from './never-fails';

const userKeys = ['user_email', 'uuid', 'authentication_method'] as const;
const accountKeys = ['account_number', 'client_type', 'b2b_flag', 'b2b_segment', 'b2b_user_role'] as const;
const transactionKeys = [
  'transaction_type',
  'transaction_id',
  'payment_method',
  'transaction_result',
  'existing_card',
  'product_name',
] as const;

type TextKey =
  | (typeof userKeys | typeof accountKeys | typeof transactionKeys)[number]
  | 'channel_type'
  | 'app_version'
  | 'country'
  | 'screen_name';
type SurveyRecord = Partial<Record<TextKey, string>> & { maintenance_mode?: true };

declare global {
  interface Window {
    /** Parameters for the script of the survey service. */
    quorvel?: { nps: SurveyRecord };
    KAMPYLE_ONSITE_SDK?: { updatePageView?: () => void; showForm?: (id: string) => void };
  }
}

/**
 * Provides the satisfaction surveys with data about the user: in a global variable of the page and, in device builds,
 * in the survey plugin.
 */
@Injectable({ providedIn: 'root' })
@NeverFails
export class SurveyService {
  private readonly settings = inject(SETTINGS);
  private readonly sdk = inject(SurveySdk);
  private readonly data = inject(DataService);
  private readonly signInWay = inject(SignInWayService);
  private readonly accounts = inject(AccountsService);
  private readonly page = inject(PageService);
  private readonly isWeb = this.settings.isBrowserBuild === 'true';
  private readonly hasSdk = this.settings.medalliaSdkEnabled === 'true' && this.sdk.available;

  constructor() {
    inject(SessionState).onEnd(() => this.remove([...userKeys, ...accountKeys, ...transactionKeys]));
  }

  /** Starts the survey service. Called once the first screen can be used. */
  async start(): Promise<void> {
    const { medalliaScriptUrl, medalliaIosKey, medalliaAndroidKey, platformBuild } = this.settings;
    const key = platformBuild === 'ios' ? medalliaIosKey : medalliaAndroidKey;
    if (this.hasSdk && key) this.sdk.start(key);
    if (this.isWeb && medalliaScriptUrl) await loadScripts([medalliaScriptUrl]);
  }

  /** Updates the user and account data for the surveys, and removes the data of the last transaction. */
  setMedaliaFormData(): void {
    const record = this.record();
    Object.assign(record, {
      user_email: decodeIdToken(idToken.get())?.email ?? '',
      channel_type: this.isWeb ? 'WEB' : 'APP',
      uuid: userUUID.get(),
      app_version: this.settings.appVersion,
      country: this.settings.countryCode,
      authentication_method: this.signInWay.method(),
    } satisfies SurveyRecord);
    for (const key of transactionKeys) delete record[key];
    this.updateMedaliaMaintainanceMode();

    const account = this.data.selectedAccount();
    if (account) {
      Object.assign(record, {
        account_number: this.accounts.selectedAccountNumber(),
        client_type: this.accounts.getBillingPlanType(),
        b2b_flag: account.partyType === 'business' ? '1' : '0',
        b2b_segment: account.segment ?? 'null',
        b2b_user_role: account.b2bUserRole ?? 'null',
      } satisfies SurveyRecord);
    }

    for (const [key, value] of Object.entries(record)) this.setParamForMedallia(`quorvel.nps.${key}`, value);
    for (const key of [...transactionKeys, 'screen_name']) this.setParamForMedallia(`quorvel.nps.${key}`, undefined);
  }

  updateMedaliaMaintainanceMode(): void {
    if (isSiteUnderMaintenance.get() === 'true') this.record().maintenance_mode = true;
    else delete this.record().maintenance_mode;
  }

  /** Sets a value for the survey service, such as the name of the open screen. */
  set(key: TextKey, value: string | undefined): void {
    if (value === undefined) delete this.record()[key];
    else this.record()[key] = value;
    this.setParamForMedallia(`quorvel.nps.${key}`, value);
  }

  /** Passes a parameter to the survey plugin of device builds. Dots in its name become underscores. */
  setParamForMedallia(name: string, value: unknown): void {
    if (this.hasSdk) this.sdk.setParameter(name.replaceAll('.', '_'), String(value ?? 'null'));
  }

  addQuorvelNPS_ScreenName(): void {
    const name = this.page.getPageName();
    surveyScreenName.set(name);
    this.set('screen_name', name);
  }

  /** Removes the screen's name from the data for the surveys. Called when the open page isn't a tab. */
  removeScreenName(): void {
    delete this.record().screen_name;
  }

  /**
   * Handles a remote component's request for a survey: updates the user and account data for the surveys, and then
   * reports a page view to the survey service.
   */
  sendMedallia(event: { detail?: { eventType?: string } }): void {
    if (event.detail?.eventType !== 'wcSendMedallia') return;
    this.setMedaliaFormData();
    setTimeout(() => this.countPageView(), 1000);
  }

  /** Opens the survey when the user asks for it. Rejects if there is none. */
  async openForm(): Promise<void> {
    this.setMedaliaFormData();
    const { medalliaWebFormId, medalliaIosFormId, medalliaAndroidFormId, platformBuild } = this.settings;
    if (this.hasSdk) return this.sdk.showForm(platformBuild === 'ios' ? medalliaIosFormId : medalliaAndroidFormId);
    const { KAMPYLE_ONSITE_SDK: script } = window;
    if (!script?.showForm) throw new Error('There is no survey');
    script.showForm(medalliaWebFormId);
  }

  /** Reports a change of page to the survey service, which doesn't detect it by itself. */
  countPageView(): void {
    if (this.isWeb) window.KAMPYLE_ONSITE_SDK?.updatePageView?.();
  }

  private record(): SurveyRecord {
    return (window.quorvel ??= { nps: {} }).nps;
  }

  private remove(keys: readonly TextKey[]): void {
    for (const key of keys) this.set(key, undefined);
  }
}
