/*
 * Lets the customer fill in a balance transfer and hands it to the next step once the back end has
 * checked it. After the first render `loadDataFromAPI` fetches texts, limits and the enabled state
 * into `answer`, from which the computed signals derive, and `buildForm` adds the limits to the
 * form. `onSubmit` sends what `typed` returns; `goOn` then opens the verification step, or shows a
 * refusal at the fields and in the footer. Other failures end in the alert. The page can be
 * entered again with its old state, so `ionViewWillEnter` clears what the last attempt left.
 */
import { Component, afterNextRender, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import type { ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { BalanceTransfersApiService } from '@core/api/balance-transfers-api.service';
import { failureText } from '@core/api/failure-text';
import { type Money, moneyOf, numberIn, readAmount, sumIn, typedAmount } from '@core/format/money';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { verificationHandOver } from '@core/payment-flow/hand-overs';
import type { BalanceTransfer } from '@core/payment/payment';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import type {
  BalanceTransferForm,
  BalanceTransferRequest,
  CheckedTransfer,
  TransferField,
} from '@core/records/balance-transfers';
import { LayoutService } from '@core/ui/layout.service';
import { trackInView } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { requiredField } from '@shared/forms/configured-field';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { blurTextField } from '@shared/forms/blur-text-field';
import { OnePress } from '@shared/forms/one-press';
import { OtherNumberFieldComponent } from '@shared/forms/other-number-field.component';
import { ReadAmountComponent } from '@shared/forms/read-amount.component';
import { digitsOf } from '@shared/forms/typed-digits';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { TransferReportsService } from './transfer-reports.service';

/**
 * Page on which the customer enters how much balance to transfer to which line. The back end checks the amount and the
 * line before the customer confirms the transfer.
 */
@Component({
  selector: 'kelda-transfer-balance',
  imports: [
    AlertComponent,
    FormFieldComponent,
    IonButton,
    OtherNumberFieldComponent,
    OutlineComponent,
    PaymentStepComponent,
    ReadAmountComponent,
  ],
  templateUrl: './transfer-balance.component.html',
  styleUrl: './transfer-balance.component.scss',
})
export class TransferBalanceComponent implements ViewWillEnter {
  private readonly api = inject(BalanceTransfersApiService);
  private readonly country = inject(CountryService);
  private readonly events = inject(EventsService);
  private readonly header = inject(HeaderService);
  private readonly reading = inject(ReadingService);
  private readonly reports = inject(TransferReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * Reading this before the view exists throws, so loading, which may end in the alert, has to
   * wait for the first render.
   */
  private readonly alert = viewChild.required(AlertComponent);
  /** Number of the line that was selected when the page opened. Its balance is shown and transferred. */
  private readonly payer = inject(AccountsService).selectedAccountNumber();
  protected readonly press = new OnePress();
  private readonly isInView = trackInView();
  /**
   * Receiver of the last submitted transfer, for the event sent on cancelling. Empty until the
   * first submission, and kept when the form is reset.
   */
  private sentNumber = '';

  protected readonly isLoading = signal(true);
  protected readonly answer = signal<BalanceTransferForm | undefined>(undefined);
  protected readonly data = computed(() => this.answer()?.data);
  protected readonly config = computed(() => this.answer()?.config);
  protected readonly fields = computed(() => {
    const { targetMsisdn, transferAmount } = this.config()?.form ?? {};
    return {
      mobile: requiredField(targetMsisdn, 'Número que recibe'),
      charge: requiredField(transferAmount, 'Valor a transferir'),
    };
  });
  protected readonly isEnabled = computed(() => this.config()?.form?.enableForm !== false);
  protected readonly title = computed(() => this.config()?.title?.value || 'Transfiere saldo');
  /**
   * Text at the foot of the page that explains why the back end refused the transfer. It replaces the usual text until
   * the customer corrects the form.
   */
  private readonly refusedFooter = signal<string | undefined>(undefined);
  /**
   * `??` lets an empty string through, so `refusedFooter` has to be undefined, not '', for the
   * usual text to return.
   */
  protected readonly footer = computed(() => this.refusedFooter() ?? this.config()?.footer);

  protected readonly form = new FormGroup({
    mobile: new FormControl('', { nonNullable: true, validators: Validators.required }),
    charge: new FormControl('', { nonNullable: true }),
  });
  /**
   * `statusChanges` doesn't emit on subscription, so the status is undefined and `isValid` false
   * until the form next emits, as it does when `buildForm` updates the amount.
   */
  private readonly status = toSignal(this.form.statusChanges);
  protected readonly isValid = computed(() => this.status() === 'VALID');
  private readonly money = moneyOf[this.country.countryCode];
  protected readonly asAmount = (text: string) => typedAmount(text, this.money);
  private readonly charge = toSignal(this.form.controls.charge.valueChanges, { initialValue: '' });
  protected readonly amount = computed(() => readAmount(this.charge(), this.money));

  constructor() {
    this.events
      .on('CANCEL_CLICKED')
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        const amount = this.form.getRawValue().charge;
        this.reports.transfer('Transfer Balance Cancelled', { amount, targetMsisdn: this.sentNumber });
      });
    afterNextRender(() => void this.loadDataFromAPI());
  }

  ionViewWillEnter(): void {
    this.showHeader();
    // Without an answer, as when the page first opens, there is nothing to reset, and
    // `loadDataFromAPI` sets up the form later.
    if (!this.answer()) return;
    // Empty the form if the customer has returned from the next step, the check.
    this.form.reset();
    this.refusedFooter.set(undefined);
    this.alert().hideAlert();
    // Hiding the alert has also removed the warning about a disabled form, so show it again.
    this.checkEnableForm();
  }

  protected onSubmit(): Promise<void> {
    return this.press.run(async () => {
      if (!this.isValid()) return;
      // Taken once before the wait, so that a failure is reported with the values that were sent,
      // even if the form has changed since.
      const typed = this.typed();
      this.sentNumber = typed.targetMsisdn;
      this.alert().hideAlert();
      blurTextField();
      try {
        const order = await this.reading.during(() => this.api.check(this.payer, typed));
        // `goOn` is awaited inside the `try` so that an error while opening the next step is
        // reported and shown as well. Nothing opens if the answer is empty or the page is no
        // longer in view.
        if (order && this.isInView()) await this.goOn(order);
      } catch (failure) {
        this.reports.transfer('Transfer Balance Failed', typed, failure);
        this.showFailure(failure);
      }
    });
  }

  /**
   * Clears the amount and the message about a refusal when the customer picks another receiver, because they belonged
   * to the previous one.
   */
  protected onPicked(): void {
    this.form.controls.charge.reset();
    this.refusedFooter.set(undefined);
  }

  /** Removes the errors that the back end has found, as soon as the customer returns to a field. */
  protected checkFocus(): void {
    this.refusedFooter.set(undefined);
    for (const control of Object.values(this.form.controls)) {
      // Validating again replaces the error set by hand with the result of the validators. Until
      // then `refused` keeps the form invalid, and `onSubmit` sends nothing.
      if (control.hasError('refused')) control.updateValueAndValidity();
    }
  }

  protected onBlurEvent(): void {
    const { charge: amount } = this.form.getRawValue();
    // Reports the text as typed instead of the amount that `typed` would send.
    this.reports.transfer('Transfer Balance Amount Entered', { ...this.typed(), amount });
  }

  protected goToRecargas(): void {
    void this.routes.navigateToComprar(this.country.rules.sections.topUps);
  }

  private async loadDataFromAPI(): Promise<void> {
    try {
      const answer = await this.api.getForm(this.payer);
      if (!answer) return;
      // The answer must be stored first: `buildForm` and `checkEnableForm` read the limits and the
      // enabled state through signals computed from it.
      this.answer.set(answer);
      this.buildForm();
      if (this.isInView()) this.showHeader();
      this.checkEnableForm();
    } catch (failure) {
      this.showFailure(failure);
    } finally {
      this.isLoading.set(false);
    }
  }

  private buildForm(): void {
    const { charge } = this.form.controls;
    charge.setValidators([Validators.required, withinLimits(this.fields().charge, this.money)]);
    // `setValidators` doesn't validate by itself. This call does, and makes the form emit its
    // status, on which `isValid` depends.
    charge.updateValueAndValidity();
  }

  private checkEnableForm(): void {
    if (this.isEnabled()) return;
    // A disabled form has the status 'DISABLED', so `isValid` turns false and `onSubmit` stops,
    // too.
    this.form.disable();
    const { message, actions } = this.config() ?? {};
    const label = actions?.messageAction?.label;
    const primaryButton = label ? { text: label } : undefined;
    this.alert().show('warning', message ?? '', { closeButton: false, primaryButton });
  }

  /**
   * Chooses by `result`: 'fail' shows the refusal, 'success' with a complete transfer opens the
   * next step, and anything else, such as a missing `result`, ends in a general failure message.
   */
  private async goOn(order: CheckedTransfer): Promise<void> {
    const { result } = order.config ?? {};
    if (result === 'fail') return this.showRefusal(order);
    const payment = result === 'success' ? transferOf(this.payer, order, this.money) : undefined;
    // The customer can't confirm a transfer if its amount or its receiver is unknown.
    if (!payment) return this.showFailure(undefined);
    const verification = { by: 'transfer', method: 'coreBalance', payment, order } as const;
    await this.steps.open('saldoTransfer', verificationHandOver.of(verification));
  }

  /**
   * Marks the fields that the back end refused, which are those with `show` set. If
   * `data.targetMsisdn` is `{ show: true, value: 'X' }`, the receiver gets the error `refused:
   * 'X'`, while an amount without `show` is left alone. `checkFocus` removes these errors.
   */
  private showRefusal({ data, config }: CheckedTransfer): void {
    const { mobile, charge } = this.form.controls;
    const refusals = [
      [mobile, data?.targetMsisdn],
      [charge, data?.transferAmount],
    ] as const;
    const shown = refusals.filter(([, field]) => field?.show);
    for (const [control, field] of shown) {
      control.markAsDirty();
      control.setErrors({ refused: field?.value ?? '' });
    }
    this.refusedFooter.set(config?.footer || undefined);
    // Without a marked field or a footer the customer would see no reaction to the press.
    if (!shown.length && !config?.footer) this.showFailure(undefined);
  }

  private typed(): BalanceTransferRequest {
    const amount = this.amount();
    // An amount read as '5000' is sent as the number 5000 if the back end's field is of type
    // 'number'. An empty amount stays as it is, because `Number('')` would turn it into 0.
    const isNumber = this.config()?.form?.transferAmount?.type === 'number';
    return {
      targetMsisdn: this.country.getCurrentPhoneNumber(digitsOf(this.form.getRawValue().mobile)),
      amount: isNumber && amount ? Number(amount) : amount,
    };
  }

  private showHeader(): void {
    this.header.showPageTitle(this.title());
  }

  private showFailure(failure: unknown): void {
    this.alert().show('error', this.translate.instant(failureText(failure)));
  }
}

/**
 * Returns the transfer with the amount and receiver that the back end has checked, so that the customer confirms
 * exactly what is sent. Undefined if one of them is missing.
 */
function transferOf(
  selectedAccountNumber: string,
  { data }: CheckedTransfer,
  money: Money,
): BalanceTransfer | undefined {
  const enteredAmount = sumIn(data?.transferAmount, money)?.amount;
  const targetMsisdn = data?.targetMsisdn?.value;
  // An empty string counts as missing, too.
  if (!enteredAmount || !targetMsisdn) return undefined;
  return { paymentFlowName: 'saldoTransfer', selectedAccountNumber, enteredAmount, targetMsisdn: String(targetMsisdn) };
}

/**
 * Returns a validator that checks the amount to transfer against the back end's limits. Limits that are missing or not
 * a number are ignored.
 */
function withinLimits({ validations }: TransferField, money: Money): ValidatorFn {
  const { minValue, maxValue } = validations ?? {};
  // Comparisons with NaN are false, so a limit that is NaN rejects nothing. `||` treats a limit of
  // 0 the same way.
  const [min, max] = [minValue, maxValue].map((limit) => numberIn(limit, money) || NaN);
  return ({ value }) => {
    const amount = Number(readAmount(value, money));
    // The limits themselves are allowed: with 1000 and 50000, the amount 1000 passes and 999
    // fails. `!(amount > 0)` also rejects NaN, which `amount <= 0` would let through.
    return !(amount > 0) || amount < min || amount > max ? { limits: true } : null;
  };
}
