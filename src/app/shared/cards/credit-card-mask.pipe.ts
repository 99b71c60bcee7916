import { Pipe, PipeTransform } from '@angular/core';

/** Hides all of a card number but its last four digits, in groups of four; "half" keeps the end of that. */
@Pipe({ name: 'creditCardMask' })
export class CreditCardMaskPipe implements PipeTransform {
  transform(number: string | null | undefined, form?: 'half'): string | undefined {
    if (!number) return undefined;
    const masked = number.slice(0, -4).replace(/./gs, '*') + number.slice(-4).replace(/[^*\d]/g, '');
    const grouped = masked.replace(/.{4}/g, '$& ');
    return form === 'half' ? grouped.slice(-10) : grouped;
  }
}
