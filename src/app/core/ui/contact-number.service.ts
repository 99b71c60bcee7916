import { Injectable, inject } from '@angular/core';
import { ContactsPicker } from '@platform/pickers';
import { CountryService } from '../accounts/country.service';
import { AlertsService } from './alerts.service';
import { DeviceFailuresService } from './device-failures.service';
import { LayoutService } from './layout.service';

/** Picks a phone number from the device's contacts, for fields that ask for another line. */
@Injectable({ providedIn: 'root' })
export class ContactNumberService {
  private readonly alerts = inject(AlertsService);
  private readonly contacts = inject(ContactsPicker);
  private readonly country = inject(CountryService);
  private readonly failures = inject(DeviceFailuresService);

  /** True in device builds, because only they can read the device's contacts. */
  readonly hasContacts = !inject(LayoutService).isPlatformBrowser();

  /**
   * Lets the user choose a number from the device's contacts. Resolves with the number without its dialling prefix, or
   * with `undefined` if they choose none.
   */
  async pick(): Promise<string | undefined> {
    try {
      const numbers = (await this.contacts.pick())?.phoneNumbers ?? [];
      if (numbers.length > 1) return await this.alerts.presentAlertRadio(numbers);
      return this.country.getNumberList(numbers[0]?.value ?? '') || undefined;
    } catch (failure) {
      await this.failures.showFailure(failure, 'contact', 'No pudimos abrir tus contactos. Escribe el número.');
      return undefined;
    }
  }
}
