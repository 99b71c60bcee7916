import { Pipe, type PipeTransform, inject } from '@angular/core';
import { moneyOf, sumIn } from '@core/format/money';
import { keepAmountsTogether } from '@core/format/line-breaks';
import { SETTINGS } from '@core/settings';

/** Formats an amount of money from a back end, always with its currency: `{{ offer.price | money }}`. */
@Pipe({ name: 'money' })
export class MoneyPipe implements PipeTransform {
  private readonly money = moneyOf[inject(SETTINGS).countryCode];

  /** Returns the amount as text. A text that contains no amount, such as "Gratis", is shown as it is. */
  transform(field: unknown): string {
    const text = (field as { formattedValue?: string | null } | null | undefined)?.formattedValue;
    return keepAmountsTogether(sumIn(field, this.money)?.text ?? text ?? '');
  }
}
