/*
 * Checks which spaces and hyphens `keepAmountsTogether` makes unbreakable. The replacements by "_"
 * and "~" make the invisible results readable in the table.
 */
import { expect, test } from 'vitest';
import { keepAmountsTogether } from './line-breaks';

// "3 minutos" keeps its ordinary space, because "min" counts as a unit only at the end of a word.
test.each([
  ['Última factura: B/. 30.00', 'Última factura: B/._30.00'],
  ['Pagar el total Q 240.00', 'Pagar el total Q_240.00'],
  ['Pospago Plus 20 GB', 'Pospago Plus 20_GB'],
  ['¿Eliminar tu Tarjeta **** 1111?', '¿Eliminar tu Tarjeta ****_1111?'],
  ['Pago de varias facturas, F-502-0912', 'Pago de varias facturas, F~502~0912'],
  ['Vence el 18/01/2027', 'Vence el 18/01/2027'],
  ['3 minutos en 2 líneas', '3 minutos en 2 líneas'],
])('lets "%s" break only between words', (text, expected) =>
  expect(keepAmountsTogether(text).replaceAll('\u00a0', '_').replaceAll('\u2011', '~')).toBe(expected),
);
