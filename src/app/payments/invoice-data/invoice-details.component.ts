/*
 * Turns the billing data handed over to this page into a form, and on confirmation saves an edited
 * copy of that data and goes back. The data is read once, when the component is created; the
 * controls, their validators and the list of shown fields all derive from it. Whether the
 * country's tax number is a NIT decides the validator, the input type and the keys that the tax
 * number field accepts.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, type ValidationErrors } from '@angular/forms';
import type { ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { HeaderService } from '@core/events/header.service';
import { customEmailValidator, numberOnlyValidation } from '@core/format/validators';
import { countryRules } from '@core/names/countries';
import type { BillingDataForm } from '@core/records/cards';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';
import { pageData } from '@core/ui/page-entry';
import { PageService } from '@core/ui/page.service';
import { emailMessage, validatorsOf } from '@shared/forms/configured-field';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { type InvoiceField, invoiceDataHandOver, invoiceFields } from './invoice-data';
import { nitValidator } from './nit-validator';

/** Values of the `autocomplete` attribute, with which browsers fill in the fields. */
const autocomplete: Partial<Record<InvoiceField, string>> = {
  fullname: 'name',
  address: 'street-address',
  email: 'email',
};

/** Page on which the user changes their details for the electronic invoice of this payment. */
@Component({
  selector: 'kelda-invoice-details',
  imports: [FormFieldComponent, IonButton, NavigateBackComponent, PaymentStepComponent],
  templateUrl: './invoice-details.component.html',
})
export class InvoiceDetailsComponent implements ViewWillEnter {
  private readonly header = inject(HeaderService);
  private readonly page = inject(PageService);
  private readonly hasNit = countryRules[inject(SETTINGS).countryCode].taxNumber === 'nit';
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  protected readonly pageData = pageData(invoiceDataHandOver)();
  /**
   * Class fields are initialized in written order, so this must stay below `pageData` and `hasNit`
   * and above the fields that read the form.
   */
  protected readonly billingInvoiceDataForm = formOf(this.pageData.form, this.hasNit);
  /**
   * The value itself is not used. `valid` is a plain property, so `isValid` reads this signal to
   * be computed again after each form event.
   */
  private readonly change = toSignal(this.billingInvoiceDataForm.events);
  protected readonly isValid = computed(() => {
    this.change();
    return this.billingInvoiceDataForm.valid;
  });
  /**
   * A field that is missing from the data or not marked as shown yields an empty list, which
   * `flatMap` drops. Its control still exists in the form.
   */
  protected readonly fields = invoiceFields.flatMap((name) => {
    const field = this.pageData.form[name];
    const control = this.billingInvoiceDataForm.controls[name];
    // A NIT can contain a dash, "K" or "CF", so it needs the full keyboard; other tax numbers get
    // the telephone keypad.
    const type = name === 'email' ? 'email' : name === 'nit' && !this.hasNit ? 'tel' : 'text';
    return field?.show ? [{ name, field, control, type, autocomplete: autocomplete[name] }] : [];
  });
  /**
   * Templates reach only members of the class, hence this reference to the function below.
   */
  protected readonly messageOf = messageOf;

  ionViewWillEnter(): void {
    this.header.showPageTitle('BILLPAY.INVOICEDETAILS_TITLE');
  }

  /**
   * Restricts typing only in the tax number field of countries without a NIT. Enter is let through
   * before the digit check is asked.
   */
  protected isKeyAllowed(name: InvoiceField, event: KeyboardEvent): boolean {
    return name !== 'nit' || this.hasNit || event.key === 'Enter' || numberOnlyValidation(event);
  }

  protected updateInvoiceDetails(): void {
    if (!this.billingInvoiceDataForm.valid) return;
    const typed = this.billingInvoiceDataForm.getRawValue();
    // The copy, together with the new object for each changed field below, leaves the handed-over
    // data untouched until `save` is called.
    const form: BillingDataForm = { ...this.pageData.form };
    for (const name of invoiceFields) {
      // Fields absent from the data stay absent. Trimming matters because the NIT check tolerates
      // a blank at the end: "1234567-9 " is saved as "1234567-9".
      if (form[name]) form[name] = { ...form[name], value: typed[name].trim() };
    }
    this.pageData.save(form);
    this.page.navigateBack();
  }
}

/**
 * Creates a control for every invoice field, even one without data. Missing values become empty
 * text, so `getRawValue` gives strings that can be trimmed.
 */
function formOf(data: BillingDataForm, hasNit: boolean) {
  const checks = { nit: hasNit ? [nitValidator] : [], email: [customEmailValidator] };
  const control = (name: InvoiceField) =>
    new FormControl(data[name]?.value ?? '', {
      nonNullable: true,
      validators: validatorsOf(data[name], { checks: name === 'nit' || name === 'email' ? checks[name] : [] }),
    });
  return new FormGroup({
    fullname: control('fullname'),
    nit: control('nit'),
    address: control('address'),
    email: control('email'),
    identificationNumber: control('identificationNumber'),
  });
}

/**
 * The key `nit` is the one that `nitValidator` sets. It is looked up first; other errors are left
 * to `emailMessage`.
 */
function messageOf(errors: ValidationErrors): string | undefined {
  if (errors['nit']) return 'El NIT ingresado no es válido, escríbelo con guiones o coloca CF';
  return emailMessage(errors);
}
