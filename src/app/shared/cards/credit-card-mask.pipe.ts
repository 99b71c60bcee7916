import { Pipe, PipeTransform } from '@angular/core';

/**
 * Masks all digits of a card number except the last four, in groups of four. With "half", returns only the last groups.
 */
@Pipe({ name: 'creditCardMask' })
export class CreditCardMaskPipe implements PipeTransform {
  transform(number: string | null | undefined, form?: 'half'): string | undefined {
    if (!number) return undefined;
    const masked = number.slice(0, -4).replace(/./gs, '*') + number.slice(-4).replace(/[^*\d]/g, '');
    const grouped = masked.replace(/.{4}/g, '$& ');
    return form === 'half' ? grouped.slice(-10) : grouped;
  }
}
