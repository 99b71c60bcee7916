/*
 * Takes each kind of payment in `flows` from its first page to its summary and compares the labels
 * and ids of the rows on the way. The loop at the end makes one test from each entry: `errand`
 * selects the user and the first steps, `goOn` leads to the check, and `expectRows` compares the
 * pages with the entry's lists. The order of a list matters, because a row's position is part of
 * its id.
 */
import { type Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { chooseCard, enterCode, inView, pay, choosePaymentMethod, summaryStep, submitWithEnter } from './purchases';
import { type Errand, errands } from './walks/errands';

/** Labels of the rows on each page of a payment. The id of a row contains its position in these lists. */
interface Rows {
  /**
   * Must be a key of `errands`. It also completes the test's title, so no two entries may share
   * it.
   */
  errand: string;
  /**
   * Without this list, the rows before `goOn` are not compared.
   */
  choice?: readonly string[];
  /**
   * Opens the check (the last page before paying) from the first page of the payment, or from the choice of the method.
   */
  goOn: (page: Page, number: string) => Promise<unknown>;
  check: readonly string[];
  code?: string;
  /** Labels of the rows that the summary shows directly below the outcome. */
  result?: readonly string[];
  /** Labels of the rows in the first block of the summary's details. */
  details: readonly string[];
}

const CHANGE_NUMBER = 'Cambiar número';
const byCard = async (page: Page): Promise<void> => {
  await choosePaymentMethod(page, 'Tarjeta');
  await chooseCard(page, '1111');
};

const flows: readonly Rows[] = [
  {
    errand: 'a package',
    choice: ['Detalle:', 'Vigencia:', 'Número de línea:', CHANGE_NUMBER, 'Total:'],
    goOn: byCard,
    check: ['Detalle:', 'Vigencia:', 'Número de línea:', 'Total:'],
    details: ['Producto:', 'Vigencia:', 'Número de línea:', 'Monto:', 'Orden:'],
  },
  {
    errand: 'a top-up',
    choice: ['Detalle:', 'Número de línea:', CHANGE_NUMBER, 'Total:'],
    goOn: byCard,
    check: ['Detalle:', 'Número de línea:', 'Total:'],
    result: ['Número de línea:', 'Monto:'],
    details: ['Detalle:', 'Número de línea:', 'Monto:', 'Producto:', 'Orden:'],
  },
  {
    errand: 'a bill',
    choice: [
      'Tipo de producto:',
      'Periodo:',
      'Vence el:',
      'Cuenta:',
      'Monto a pagar:',
      'Total de la factura:',
      'Factura:',
    ],
    goOn: byCard,
    check: [
      'Tipo de producto:',
      'Cuenta:',
      'Monto a pagar:',
      'Factura:',
      'Total de la factura:',
      'Periodo:',
      'Vence el:',
    ],
    result: ['Cuenta:', 'Monto:'],
    details: ['Cuenta:', 'Monto:', 'Producto:', 'Orden:'],
  },
  {
    errand: 'automatic payment of bills',
    choice: ['Tipo:', 'Cuenta:', 'Factura actual:'],
    goOn: byCard,
    check: ['Tipo:', 'Cuenta:', 'Factura actual:'],
    details: ['Cuenta:'],
  },
  {
    errand: 'a loan',
    goOn: (page) => inView(page, '#buyPackage0').click(),
    check: ['Detalle:', 'Número de línea:', 'Comisión:', 'Total del préstamo:'],
    details: ['Detalle:', 'Número de línea:', 'Total del préstamo:'],
  },
  {
    errand: 'balance for another line',
    goOn: async (page, number) => {
      await inView(page, '#mobile').fill(number);
      await inView(page, '#charge').fill('2');
      await submitWithEnter(inView(page, '#charge'));
    },
    check: ['Producto:', 'Valor a transferir:', 'Costo:', 'Total:', 'Recibe:'],
    code: '123456',
    details: ['Producto:', 'Envía:', 'Recibe:', 'Costo:', 'Valor transferido:', 'Total:'],
  },
  {
    errand: 'a top-up by a printed card',
    // Nothing to do: this errand already begins on the page that the check is made on.
    goOn: () => Promise.resolve(),
    check: ['Tipo de producto:', 'Número de línea:'],
    details: [],
  },
];

/**
 * The selector accepts both prefixes, so a row of either kind that isn't in `labels` fails the
 * comparison. In the package's first list, `CHANGE_NUMBER` has position 3, so its id must be
 * `thirdPartyRechargepaymentInfoId3`, while the total after it is `itemLabelpaymentInfoId4`. An
 * `id` without `itemLabel` stays as it is, and both halves of the selector are then the same.
 */
async function expectRows(page: Page, id: string, labels: readonly string[]): Promise<void> {
  const rows = inView(page, `:is([id^="${id}"], [id^="${id.replace('itemLabel', 'thirdPartyRecharge')}"])`);
  // This waits for the right number of rows in the right order, so the ids can be read once below.
  // An empty list demands that there are no rows.
  await expect(rows).toHaveText([...labels]);
  const ids = labels.map((label, position) => {
    const start = label === CHANGE_NUMBER ? id.replace('itemLabel', 'thirdPartyRecharge') : id;
    return `${start}${position}`;
  });
  expect(await rows.evaluateAll((found) => found.map((row) => row.id))).toEqual(ids);
}

// A flow without `result` gets an empty list, which asserts that its summary has no rows below the
// outcome.
for (const { errand, choice, goOn, check, code, result: header = [], details } of flows) {
  test(`lists the rows of each page under stable ids for ${errand}`, { tag: '@phone' }, async ({ page, sandbox }) => {
    const { user, begin }: Errand = errands[errand];
    await startAs(page, user);
    await begin(page, sandbox.state);
    if (choice) await expectRows(page, 'itemLabelpaymentInfoId', choice);
    await goOn(page, sandbox.state.customer('carla')?.lines[0].account.displayId ?? '');
    const title = errand === 'automatic payment of bills' ? '#autoPaymentDetails' : '#orderDetailsTitleLabel';
    await expect(inView(page, title)).toBeVisible();
    await expectRows(page, 'itemLabeldatosDePagoId', check);
    await pay(page);
    if (code) await enterCode(page, code);
    await expect(summaryStep(page)).toContainText(/éxito|exitosa|¡Listo!/);
    await expectRows(page, 'keyorder', header);
    // The details may be open already, and a press could then close them. `#keytitle000` is the
    // first row: the prefix `keytitle00` and position 0.
    if (!(await inView(page, '#keytitle000').count()) && details.length) await inView(page, '#viewDetails').click();
    await expectRows(page, 'keytitle00', details);
  });
}
