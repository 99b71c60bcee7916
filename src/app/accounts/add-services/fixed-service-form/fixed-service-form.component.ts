import { Component, DestroyRef, computed, inject, input, linkedSignal, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { switchMap } from 'rxjs';
import { LinkedAccountsService } from '@core/linked-accounts/linked-accounts.service';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { AccountsApiService } from '@core/api/accounts-api.service';
import { RefusedInAnswer, isDone } from '@core/api/verdict';
import { listOf, returnErrorTextFromErrorResponse } from '@core/format/values';
import { DiallingCode, countryOfDiallingCode } from '@core/names/countries';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import type { AddServiceTemplate } from '@core/records/linking';
import { AccountLinkingService } from '@core/session/account-linking.service';
import { SETTINGS } from '@core/settings';
import { LoadingService } from '@core/ui/loading.service';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { OnePress } from '@shared/forms/one-press';
import type { AddServiceErrorEvent } from '../add-service-error-event';
import { MobileServiceFormComponent } from '../mobile-service-form/mobile-service-form.component';
import { SelectDropdownComponent } from '../select-dropdown/select-dropdown.component';
import { askedFields, homeControlsOf, homeFieldNames, homeFieldRows, initialValueOf } from './home-fields';
import { homeLinkRequest } from './home-link-request';
import { refusalOf } from './home-link-refusal';

/** Form that links a home account. The account's country decides which data it asks for. */
@Component({
  selector: 'kelda-fixed-service-form',
  imports: [FormFieldComponent, IonButton, MobileServiceFormComponent, SelectDropdownComponent],
  templateUrl: './fixed-service-form.component.html',
})
export class FixedServiceFormComponent {
  private readonly api = inject(AccountsApiService);
  private readonly linkedAccounts = inject(LinkedAccountsService);
  private readonly linking = inject(AccountLinkingService);
  private readonly loading = inject(LoadingService);
  private readonly tracking = inject(TrackingService);
  private readonly appCountry = inject(SETTINGS).countryCode;
  private isLeft = false;

  readonly templateData = input.required<AddServiceTemplate>();
  readonly getAddServiceError = output<AddServiceErrorEvent>();

  protected readonly homeForm = computed(() => listOf(this.templateData().config?.forms)[0]?.homeForm ?? {});
  protected readonly action = computed(() => this.templateData().config?.actions?.continue);

  protected readonly service = linkedSignal(() => initialValueOf(this.homeForm().service));
  protected readonly idType = linkedSignal({
    source: () => [this.homeForm(), this.service()] as const,
    computation: ([form]) => initialValueOf(form.idType),
  });
  protected readonly diallingCode = linkedSignal(() =>
    String(this.homeForm().countryCode?.defaultValue ?? DiallingCode[this.appCountry]),
  );
  protected readonly shownFields = computed(() => askedFields(this.homeForm(), this.service(), this.idType()));
  protected readonly country = computed(
    () => (this.shownFields().has('countryCode') && countryOfDiallingCode(this.diallingCode())) || this.appCountry,
  );

  /**
   * Form controls of the shown fields. If the user chooses another service or type of identity document, new and empty
   * controls replace them.
   */
  private readonly controls = computed(() => homeControlsOf(this.homeForm(), this.shownFields()));
  private readonly change = toSignal(toObservable(this.controls).pipe(switchMap(({ events }) => events)));
  protected readonly fields = computed(() =>
    homeFieldNames
      .filter((name) => this.shownFields().has(name))
      .map((name) => ({
        ...homeFieldRows[name],
        name,
        field: { ...this.homeForm()[name], label: this.homeForm()[name]?.label || homeFieldRows[name].label },
        control: this.controls().controls[name],
      })),
  );
  private readonly press = new OnePress();
  protected readonly canSubmit = computed(() => {
    this.change();
    return this.fields().length > 0 && this.controls().valid && !this.press.isBusy();
  });
  protected readonly noMessage = () => undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.isLeft = true));
  }

  protected addResidentialAccount(): void {
    if (!this.canSubmit()) return;
    void this.press.run(() => this.loading.during('fix-service-form-1', () => this.link()));
  }

  private async link(): Promise<void> {
    this.tracking.segmentTrack('Add a New Service Submitted');
    const country = this.country();
    let answer;
    try {
      answer = await this.send();
    } catch (failure) {
      this.tracking.segmentTrack('Service Added Failed', getErrorSegmentObject(failure));
      const refusal = refusalOf(country, returnErrorTextFromErrorResponse(failure));
      if (!this.isLeft) this.getAddServiceError.emit(refusal);
      return;
    }
    if (!answer) return;
    this.linkedAccounts.identifyChange(country);
    this.tracking.segmentTrack('Service Added Completed');
    await this.linking.finishLinking(answer.body);
  }

  private async send(): Promise<IdentityResponse<SessionTokens> | undefined> {
    const entries = Object.entries(this.controls().getRawValue()).map(([name, text]) => [name, text.trim()]);
    const account = {
      country: this.country(),
      idType: this.shownFields().has('idType') ? this.idType() : undefined,
      typed: Object.fromEntries(entries),
    };
    const answer = await this.api.sendOTPForAccountLinking(homeLinkRequest(account, this.appCountry), 'home');
    if (answer && !(isDone(answer) && answer.body)) throw new RefusedInAnswer(answer);
    return answer;
  }
}
