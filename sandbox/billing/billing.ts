/*
 * Answers the app's request for the current bill of one line. The route checks that two words of
 * the path suit the line, then picks one of two builders, depending on whether the line has a bill
 * of its own. Both return `data` with the values and `config` with the texts and buttons, so the
 * app learns from one answer what is owed and what it may offer. An answer about a missing bill
 * carries a `noData` value instead of amounts.
 */
import type { BillData, CurrentBill } from '@core/records/billing';
import { countryRules } from '../../src/app/core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { button, dateText, link, shown, shownMoney } from '../back-ends/values';
import { moneyText } from '../countries';
import { partPaymentLimits } from '../payments/purchases';
import { dueDateOf, isMobile, owed, periodOf, type Bill, type Line } from '../world/lines';

export function billingRoutes({ app }: BackEnds): void {
  app.get('/api/v2.0/:accountType/billing/:holder/:number/balance?_format=json', (call): CurrentBill => {
    const line = call.ownLine();
    call.requirePathWord('accountType', [isMobile(line) ? 'mobile' : 'home']);
    // Mobile lines are subscribers in each country, and in Guatemala home lines are too. A home
    // line in Colombia must therefore be requested as `home/billing/billingaccounts`, but one in
    // Guatemala as `home/billing/subscribers`.
    call.requirePathWord('holder', [isMobile(line) || line.country === 'GT' ? 'subscribers' : 'billingaccounts']);
    return line.bill ? currentBill(line, line.bill) : withoutBill(line);
  });
}

function currentBill(line: Line, bill: Bill): CurrentBill {
  const { account, country } = line;
  const due = owed(bill);
  const dueDate = dueDateOf(bill);
  // The amount is tested as well as the date, because a paid bill stays paid after its due date
  // and must not be reported as late.
  const isLate = due > 0 && dueDate < new Date();
  // These addresses have no account type or holder, unlike the one for the balance. They have to
  // match the file routes in invoice-history.ts.
  const invoice = `/api/v2.0/billing/${account.msisdn ?? account.billingAccountId}/invoices/${bill.invoiceId}`;
  const { min, max } = partPaymentLimits(line, bill);
  const total = { value: 'total' as const, show: true, label: 'Pagar el total' };
  // With an overdue amount, this option is a fixed payment of exactly that amount, so the limits
  // are left out. Otherwise the user types an amount between `min` and `max`.
  const part = {
    value: 'partial' as const,
    show: true,
    label: bill.overdue ? `Pagar la factura vencida ${moneyText(country, bill.overdue)}` : 'Pagar una parte',
    isEditable: !bill.overdue,
    placeholder: 'Monto',
    ...(!bill.overdue && { minPayment: min, maxPayment: max }),
  };
  // The two notices exclude each other: being late needs an amount due, and the second needs none.
  // A bill that is due but not yet late gives `false`, and then the answer has no `alert` field at
  // all.
  const alert =
    (isLate && notice('Tu factura está vencida. Págala para no perder tu servicio.', 'warning')) ||
    (!due && notice('Tu factura está pagada.', 'success'));
  // An overdue amount counts as a second invoice: a paid bill gives a count of 0, an unpaid one 1,
  // and an unpaid one with an overdue part 2.
  return {
    data: {
      ...(alert && { alert }),
      dueAmount: shownMoney(country, due, 'Monto a pagar'),
      dueDate: { ...shown(dateText(dueDate), 'Vence el'), show: due > 0 },
      period: shown(periodOf(bill), 'Periodo'),
      invoiceId: shown(bill.invoiceId, 'Factura'),
      isDelinquent: { value: isLate, show: false },
      hasPayment: { value: !due, formattedValue: due ? 'Pendiente' : 'Pagada', show: false },
      billingAccountId: { value: account.billingAccountId, show: false },
      billingCycle: { value: periodOf(bill), show: false },
      dueInvoicesCount: { value: due ? (bill.overdue ? 2 : 1) : 0, show: false },
      ...(bill.overdue && { oldestPendingInvoiceAmount: { value: bill.overdue, show: false } }),
    },
    config: {
      title: shown('Tu factura'),
      actions: {
        downloadUrl: { ...link('Descargar PDF'), url: `${invoice}/pdf` },
        secondaryAction: { show: country === 'CO', label: 'Descargar XML', url: `${invoice}/xml` },
        payment: { ...button('Pagar'), show: due > 0 },
      },
      // Colombia lists the option to pay a part of the bill before the option to pay the whole bill.
      options: { payment: due ? (country === 'CO' ? [part, total] : [total, part]) : [] },
    },
  };
}

const notice = (text: string, look: string): BillData['alert'] => ({ ...shown(text), class: look });

/** Returns the answer for a line without a bill of its own. A "convergent" line shares the bill of its home account. */
function withoutBill({ account, country }: Line): CurrentBill {
  // Without a linked account there is no other bill to point to, so the app is only told to hide
  // the card.
  if (!account.linkedAccountId) return { data: { noData: { value: 'hide' } }, config: {} };
  const title = 'Tu factura está en tu cuenta de hogar';
  const message = 'Tu línea y tu hogar comparten una sola factura.';
  const actions = { convergent: button('Ver factura') };
  const noData = { value: 'is_convergent' };
  // Older back ends put the message about the missing bill into `error`.
  if (!countryRules[country].unified) return { noData, error: { title, message, actions } };
  // Here the title is wrapped by `shown` and sits in `config`, whereas the older form above has it
  // as plain text inside `error`. The `noData` value is the same in both.
  return { data: { noData }, config: { title: shown(title), message, actions } };
}
