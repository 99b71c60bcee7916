/*
 * Turns a typed phone number into a request for a one-time code and, once the back end accepts it,
 * hands number, dialling code and page texts over to the verification page. The button leads
 * through `addMobileAccount` to `askForCode`, which consults the lock for repeated codes before
 * `sendCode` calls the back end. The form control is rebuilt from signals, and its events are fed
 * back into a signal so that the state of the button follows the typing. Failures are emitted to
 * the parent instead of being shown here.
 */
import { Component, DestroyRef, computed, inject, input, output } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { switchMap } from 'rxjs';
import { CountryService } from '@core/accounts/country.service';
import { AccountsApiService } from '@core/api/accounts-api.service';
import { RefusedInAnswer, isDone } from '@core/api/verdict';
import { listOf } from '@core/format/values';
import { type CountryCode, DiallingCode } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import type { AddServiceTemplate } from '@core/records/linking';
import { OtpLockService } from '@core/session/otp-lock.service';
import { codePageHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { validatorsOf } from '@shared/forms/configured-field';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { OnePress } from '@shared/forms/one-press';
import type { AddServiceErrorEvent } from '../add-service-error-event';

/**
 * Form that asks for a mobile line and sends a one-time code to it. The next page checks the code and links the line.
 */
@Component({
  selector: 'kelda-mobile-service-form',
  imports: [FormFieldComponent, IonButton],
  templateUrl: './mobile-service-form.component.html',
})
export class MobileServiceFormComponent {
  private readonly api = inject(AccountsApiService);
  private readonly country = inject(CountryService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly otpLock = inject(OtpLockService);
  /**
   * Set when the component is destroyed. A request may still be pending then, and its result must
   * neither navigate nor emit.
   */
  private isLeft = false;

  readonly templateData = input.required<AddServiceTemplate>();
  /**
   * False if this form is shown within the form for home accounts. The field for the phone number then has the label
   * and the rules of that form.
   */
  readonly isFromMobileForm = input(true);
  /** Country of the line. */
  readonly dropdownData = input.required<CountryCode>();
  readonly getAddServiceError = output<AddServiceErrorEvent>();

  /**
   * Falls back to an empty object, so the other computed values can read a template without
   * configuration.
   */
  private readonly config = computed(() => this.templateData().config ?? {});
  protected readonly action = computed(() => this.config().actions?.continue);
  /**
   * Only the first entry of `forms` counts. An empty label is replaced as well as a missing one,
   * because of `||`.
   */
  protected readonly field = computed(() => {
    const { mobileForm, homeForm } = listOf(this.config().forms)[0] ?? {};
    const field = (this.isFromMobileForm() ? mobileForm : homeForm)?.msisdn;
    return { ...field, label: field?.label || 'Número de línea' };
  });
  /** Form control of the phone number. If the user chooses another country, a new and empty control replaces it. */
  protected readonly lineNumber = computed(() => {
    // Read only to make the computed value depend on the country. Without this line, the old
    // control and its text would stay after a change of country.
    this.dropdownData();
    // `show` comes after the spread, so it is true whatever the configuration says. The pattern
    // admits digits and dots: "12.34" passes, "+1234" doesn't.
    const validators = [...validatorsOf({ ...this.field(), show: true }), Validators.pattern(/^[\d.]*$/)];
    return new FormControl('', { nonNullable: true, validators });
  });
  /**
   * The state of a form control isn't a signal. This turns the control's events into one, and
   * `switchMap` drops those of a replaced control.
   */
  private readonly change = toSignal(toObservable(this.lineNumber).pipe(switchMap(({ events }) => events)));
  private readonly press = new OnePress();
  /**
   * The call of `change` makes this value recompute after each event of the control; `valid` and
   * `value` alone wouldn't trigger that. The pattern validator accepts an empty text, hence the
   * separate comparison with ''.
   */
  protected readonly canSubmit = computed(() => {
    this.change();
    return this.lineNumber().valid && this.lineNumber().value !== '' && !this.press.isBusy();
  });
  protected readonly noMessage = () => undefined;

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.isLeft = true));
  }

  protected addMobileAccount(): void {
    if (this.canSubmit()) void this.press.run(() => this.askForCode());
  }

  /**
   * The lock is checked and set with the same `phoneNumber`, without the dialling code. `sendCode`
   * reports a failure as false instead of throwing, so one check stops both a failed request and a
   * form that has been left.
   */
  private async askForCode(): Promise<void> {
    const phoneNumber = this.country.getCurrentPhoneNumber(this.lineNumber().value, this.dropdownData());
    if (this.otpLock.isLocked(phoneNumber)) return this.otpLock.showResendOTPErrorModal();
    const isSent = await this.loading.during('mobile-service-form-1', () => this.sendCode(phoneNumber));
    if (!isSent || this.isLeft) return;

    const countryCode = DiallingCode[this.dropdownData()];
    const form = this.config().confirmation ?? undefined;
    const purpose = codePageHandOver.of({ mode: 'linkLine', phoneNumber, countryCode, form });
    await this.navigator.forward(`/${RouteNames.addServices}/${RouteNames.phoneVerification}`, purpose);
    // The control is `nonNullable`, so this restores '' rather than null, and `canSubmit` turns
    // false until a number is typed again.
    this.lineNumber().reset();
  }

  /**
   * Returns true only if the back end accepted the request. If there is no answer, it returns
   * false without emitting an error.
   */
  private async sendCode(phoneNumber: string): Promise<boolean> {
    const country = this.dropdownData();
    const body = { country: country.toLowerCase(), phone: DiallingCode[country] + phoneNumber };
    try {
      const answer = await this.api.sendOTPForAccountLinking(body);
      // A refusal can arrive inside a successful response. Throwing it here sends it through the
      // same `catch` as a failed request.
      if (answer && !isDone(answer)) throw new RefusedInAnswer(answer);
      // Comes after the check for a refusal, so a refused request doesn't start the waiting time
      // for this number.
      if (answer) this.otpLock.setIntervalForOTP(phoneNumber);
      return answer !== undefined;
    } catch {
      const message = this.config().errors?.generic?.description;
      // Angular throws if an output emits after its component is destroyed, so this is skipped
      // once the form has been left.
      if (!this.isLeft) this.getAddServiceError.emit({ alertType: 'error', message });
      return false;
    }
  }
}
