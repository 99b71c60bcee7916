/*
 * Buys a package, tops up, pays a bill twice and enrols in automatic payment in four countries,
 * while the sandbox mixes numbers and texts in its answers. The `countries` table holds what
 * differs between them, and one test body walks through the steps in a fixed order on Carla's
 * first line. The steps share the sandbox's list of charges, which `pays` empties after comparing
 * it with the amount on the screen. The second bill payment works only because the bill is put
 * back first.
 */
import type { Page } from '@playwright/test';
import { moneyText } from '../sandbox/countries';
import { expect, startAs, test } from './app';
import {
  checkStep,
  chooseBank,
  chooseCard,
  choosePackage,
  enterCode,
  fillCardForm,
  goBackToStart,
  inView,
  openTab,
  openTopUps,
  pay,
  choosePaymentMethod,
  summaryStep,
  submitWithEnter,
} from './purchases';

const payAtBank = async (page: Page): Promise<void> => {
  await inView(page, '#continueWithSavingsAccount').click();
  await page.getByRole('button', { name: 'Pagar' }).click();
};

/**
 * `payer` is the number of the customer's own line. The test passes it to whichever `payBill` the
 * country has; those that pay at a bank simply ignore it.
 */
const payByWallet = async (page: Page, payer: string): Promise<void> => {
  await page.getByRole('textbox', { name: 'Cuenta Norvo Money' }).fill(payer);
  await page.getByRole('button', { name: 'Continuar' }).click();
  await pay(page);
  await enterCode(page, '1234');
};

/**
 * Returns a function instead of running at once, so that the table can hold it with the country's
 * extra fields already filled in, to be called later with just the page.
 */
const typeCard =
  (more: Record<string, string> = {}) =>
  async (page: Page): Promise<void> => {
    await inView(page, '#addCard').click();
    await fillCardForm(page, { number: '5555 5555 5555 4444', code: '123' }, more);
  };

/**
 * For each country: how to pay a bill without a card, how to add a card, and whether the app offers balance transfers.
 */
const countries = {
  PA: { method: 'Clave', payBill: payAtBank, addCard: typeCard(), transfers: true },
  CO: {
    method: 'PSE',
    payBill: async (page: Page) => {
      await chooseBank(page, 'BANCO ANDINO');
      await inView(page, '#customerType').selectOption('Natural');
      await payAtBank(page);
    },
    addCard: typeCard({ documentNumber: '1020304050' }),
    transfers: true,
  },
  GT: { method: 'Norvo Money', payBill: payByWallet, addCard: typeCard({ address: 'Zona 10' }), transfers: false },
  PY: {
    method: 'Norvo Money',
    payBill: payByWallet,
    addCard: async (page: Page) => {
      // Start waiting before the click, because a popup that opens before anyone listens would be
      // missed.
      const opened = page.waitForEvent('popup');
      await inView(page, '#addCard').click();
      await (await opened).frameLocator('iframe').getByRole('button', { name: 'Registrar' }).click();
    },
    transfers: false,
  },
} as const;

for (const country of ['PA', 'CO', 'GT', 'PY'] as const) {
  test.describe(`in ${country}`, () => {
    test.use({ country });

    test(
      'charges the amount that it shows, even if the back end mixes up numbers and texts',
      { tag: '@phone' },
      async ({ page, sandbox: { state } }) => {
        // The test makes many purchases in a row, so it gets three times the usual time. The
        // timeout below limits single actions instead, so that a stuck one fails long before the
        // whole test does.
        test.slow();
        page.setDefaultTimeout(15000);
        state.mixedTypes = true;
        const { method, payBill, addCard, transfers } = countries[country];
        const [line] = state.customer('carla')?.lines ?? [];
        // Keep a deep copy, because the first payment of the bill changes the state of the line,
        // and the bill is needed again for the second way to pay.
        const bill = structuredClone(line.bill);

        /** Pays, and expects a single charge, whose amount the element `shown` displayed before. */
        const pays = async (shown = checkStep(page), press: () => Promise<void> = () => pay(page)) => {
          await expect(shown).toBeVisible();
          // Read the amount before pressing, as the element is gone once the payment moves on. A
          // plain string comparison tells non-breaking spaces from ordinary ones, hence the
          // replacement.
          const read = (await shown.textContent())?.replaceAll('\u00a0', ' ');
          await press();
          await expect(summaryStep(page)).toContainText(/éxito|exitosa/);
          expect(state.charges).toHaveLength(1);
          // `splice(0)` takes out the charge and leaves the list empty, so the length of 1
          // expected above holds for the next purchase, too.
          expect(read).toContain(moneyText(country, state.charges.splice(0)[0].amount));
          await goBackToStart(page);
        };
        const payByCard = async () => {
          await choosePaymentMethod(page, 'Tarjeta de');
          await chooseCard(page, '1111');
          await pays();
        };

        await startAs(page, 'carla');
        await choosePackage(page, 'Internet 1 GB');
        await choosePaymentMethod(page, 'Saldo');
        await pays();

        await openTopUps(page);
        await inView(page, '#radioItemValue0').check();
        await inView(page, '#moveTopayment').click();
        await payByCard();

        await openTab(page, 'Facturación');
        await inView(page, '#payBill').click();
        await payByCard();

        // Put the unpaid bill back, and reload so that the app fetches it instead of showing the
        // paid one.
        line.bill = bill;
        await page.reload();
        await openTab(page, 'Facturación');
        // Here the amount is read from the bill itself, not from the check, so `press` covers the
        // whole way from the bill to the end of the payment.
        await pays(inView(page, '#billAmount'), async () => {
          await inView(page, '#payBill').click();
          await choosePaymentMethod(page, method);
          await payBill(page, line.account.displayId ?? '');
        });

        await inView(page, 'kelda-auto-payment').getByRole('button', { name: 'Afiliarme' }).click();
        await choosePaymentMethod(page, 'Tarjeta');
        await chooseCard(page, '1111');
        // Enrolling is no purchase, so this calls `pay` and not `pays`, which would insist on a
        // charge. Where a transfer follows, its count of one charge also proves that enrolling
        // added none.
        await pay(page);
        await expect(summaryStep(page)).toBeVisible();
        await goBackToStart(page);
        await openTab(page, 'Facturación');
        await expect(inView(page, 'kelda-auto-payment')).toContainText('1111');

        if (transfers) {
          await openTab(page, 'Consumos');
          await inView(page, '#transferLabel').click();
          await inView(page, '#mobile').fill(state.customer('ana')?.lines[0].account.displayId ?? '');
          // A quarter of what the line holds now stays within the balance: 20 would give the text
          // "5".
          await inView(page, '#charge').fill(String(line.balance / 4));
          await submitWithEnter(inView(page, '#charge'));
          await pays(checkStep(page), async () => {
            await pay(page);
            await enterCode(page, '123456');
          });
        }

        await openTab(page, 'Más');
        await addCard(page);
        await expect(page.getByText('¡Tarjeta añadida con éxito!')).toBeVisible();
        await expect(inView(page, 'kelda-manage-card').getByRole('listitem')).toHaveCount(3);
      },
    );
  });
}
