/*
 * Lets the sandbox write amounts in various forms, and checks that the app shows and charges the
 * same value. Tests generated from tables cover packages, loans and bills; each row pairs a form
 * or a typed text with the text on the screen and the number in `sandbox.state.charges`. The form
 * is set before the customer signs in, so that the first answers already have it. Two groups work
 * differently: Nicaragua rewrites answers on their way to the page, and Paraguay is about phone
 * numbers with a leading zero.
 */
import type { CountryCode } from '@core/names/countries';
import type { AnswerFormName } from '../sandbox/world/answer-forms';
import { expect, startAs, test } from './app';
import {
  checkStep,
  chooseCard,
  choosePackage,
  inView,
  openTab,
  openTopUps,
  pay,
  choosePaymentMethod,
  summaryStep,
} from './purchases';

// Back ends write amounts in many forms. Whatever the form, the app must show the amount that it charges.

for (const [country, form, shown, amount] of [
  ['PA', 'amount as a text', 'B/. 1.00', 1],
  ['PA', 'amount only as formattedValue', 'B/. 1.00', 1],
  ['CO', 'amount as a text', '$ 4.000', 4000],
  ['NI', 'amount in two currencies', 'C$ 37.00', 37],
  ['SV', 'amount without formattedValue', '$ 1.00', 1],
  ['GT', 'amount as a number', 'Q 8.00', 8],
] as [CountryCode, AnswerFormName, string, number][]) {
  test.describe(`in ${country}, with the ${form}`, { tag: '@phone' }, () => {
    test.use({ country });

    test('charges the balance the amount that the check shows', async ({ page, sandbox }) => {
      sandbox.state.answerForm = form;
      await startAs(page, 'ana@kelda.test');
      await choosePackage(page, 'Internet 1 GB');
      await choosePaymentMethod(page, 'Saldo');
      // The text depends on the country: in the row for Colombia the dot separates thousands, so
      // "$ 4.000" goes with a charge of 4000. An app that took the dot for a decimal point would
      // charge 4.
      await expect(checkStep(page)).toContainText(shown);
      await pay(page);
      await expect(summaryStep(page)).toBeVisible();
      // Matching a list also compares its length, so a second charge would fail the test as well.
      expect(sandbox.state.charges).toMatchObject([{ amount, paidWith: 'balance' }]);
    });
  });
}

for (const form of ['amount as a text', 'amount only as formattedValue', 'amount without formattedValue'] as const) {
  test(`shows what a loan costs before it is taken, with the ${form}`, { tag: '@phone' }, async ({ page, sandbox }) => {
    sandbox.state.answerForm = form;
    await startAs(page, 'ana@kelda.test');
    await inView(page, '#solicitarPrestamo0').click();
    // The offer names the loan alone, 5.00. The check and the charge further down must say 5.50,
    // which is the loan and a fee of 0.50.
    await expect(inView(page, '#buyPackage1')).toContainText('B/. 5.00');
    await inView(page, '#buyPackage1').click();
    // The amount to pay back includes the loan's fee.
    await expect(checkStep(page)).toContainText(/B\/\.\s5\.50/);
    await pay(page);
    await expect(summaryStep(page)).toContainText('¡Listo!');
    expect(sandbox.state.charges).toMatchObject([{ product: 'Recarga', amount: 5.5, paidWith: 'loan' }]);
  });
}

for (const [country, typed, shown, amount] of [
  ['CO', '120.000,75', '$ 120.000,75', 120_000.75],
  ['CR', '15 000,75', '₡ 15.000,75', 15_000.75],
  ['PY', '225000,75', 'Gs. 225.000,75', 225_000.75],
] as const) {
  test.describe(`in ${country}`, { tag: '@phone' }, () => {
    test.use({ country });

    test('charges the cents of a bill, though the country usually writes none', async ({ page, sandbox }) => {
      sandbox.state.answerForm = 'bill with cents';
      await startAs(page, 'bruno@kelda.test');
      await openTab(page, 'Facturación');
      await inView(page, '#payPartial').check();
      // The customers type thousands with a dot, a space or nothing, and a comma before the cents.
      // Whatever they type, the check writes it in one form: "15 000,75" becomes "₡ 15.000,75",
      // and the charge is 15000.75.
      await inView(page, '#partialAmount').fill(typed);
      await inView(page, '#payBill').click();
      await choosePaymentMethod(page, 'Tarjeta de crédito');
      await chooseCard(page, '1111');
      await expect(checkStep(page)).toContainText(shown);
      await pay(page);
      await expect(summaryStep(page)).toContainText('¡Pago realizado con éxito!');
      expect(sandbox.state.charges).toMatchObject([{ kind: 'invoices', amount }]);
    });
  });
}

test.describe('in Colombia', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('accepts an amount within limits that are written with separators', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'limits as texts';
    await startAs(page, 'ana@kelda.test');
    await inView(page, '#transferLabel').click();
    const receiver = sandbox.state.customer('carla')?.lines[0].account.displayId ?? '';
    await inView(page, '#mobile').fill(receiver);
    // In Colombia this is five thousand, not five. Reaching the check shows that the amount passed
    // the limits, although these arrive as texts; the test stops there without paying.
    await inView(page, '#charge').fill('5.000');
    await inView(page, '#submitTransfer').click();
    await expect(checkStep(page)).toContainText('$ 5.000');
  });

  test('adds up bills whose amounts are written with separators', async ({ page, sandbox }) => {
    sandbox.state.answerForm = 'amount as a text';
    await startAs(page, 'elena@kelda.test');
    // This customer has several accounts, so one must be opened before its tabs can be used.
    await page.getByRole('button', { name: 'Pospago Plus' }).click();
    await openTab(page, 'Facturación');
    await inView(page, '#openMultiplePayment').click();
    // The total can only be right if the texts are turned into numbers first. Joined as texts,
    // "1.000" and "2.000" would never make "3.000".
    await expect(inView(page, '#totalAmount')).toHaveText('$ 372.000');
    await inView(page, '#payBills').click();
    await expect(inView(page, 'kelda-choose-payment-method')).toContainText('$ 372.000');
  });
});

test.describe('in Nicaragua', { tag: '@phone' }, () => {
  test.use({ country: 'NI' });

  test('shows a bill in dollars at each step, even if later answers name no currency', async ({ page }) => {
    // Passes the request on, then swaps parts of the answer's text, and leaves its status and
    // headers alone. It must be set up before the app starts, or the first answers would get
    // through unchanged.
    const change = (address: string, from: RegExp, to: string) =>
      page.route(address, async (route) => {
        const response = await route.fetch();
        await route.fulfill({ response, body: (await response.text()).replace(from, to) });
      });
    // The balance is the answer that says dollars. The order answers below lose their formatted
    // amounts, so the app has to carry the currency over from the bill to the later steps.
    await change('**/balance?*', /C\$/g, 'US$');
    for (const answer of ['**/invoices/**/orderdetails?*', '**/invoices/**/purchaseorders?*'])
      await change(answer, /"formattedValue":"C\$ [^"]*"/g, '"formattedValue":null');
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await inView(page, '#payPartial').check();
    const limits = inView(page, '#partialAmountLimits');
    await expect(limits).toContainText('US$');
    // "US$" does not contain "C$", so this check does not clash with the one above. It catches a
    // limit that is still written in córdobas beside one in dollars.
    await expect(limits).not.toContainText('C$');
    await inView(page, '#payTotal').check();
    await inView(page, '#payBill').click();
    // The pattern `\s` accepts an ordinary space as well as a non-breaking one between currency
    // and amount.
    await expect(inView(page, 'kelda-choose-payment-method')).toContainText(/US\$\s1,110\.00/);
    await choosePaymentMethod(page, 'Tarjeta de crédito');
    await chooseCard(page, '1111');
    await expect(checkStep(page)).toContainText(/US\$\s1,110\.00/);
    await expect(checkStep(page)).not.toContainText('C$');
  });
});

test.describe('in Paraguay', { tag: '@phone' }, () => {
  test.use({ country: 'PY' });

  for (const length of [9, 10]) {
    test(`accepts a number with its leading zero if the form allows ${length} digits`, async ({ page, sandbox }) => {
      // Equal limits allow exactly one length, 9 in one run and 10 in the other.
      const msisdn = { show: true, validations: { minlength: length, maxlength: length } };
      const body = { config: { forms: { addRecipient: { fields: { msisdn } } } } };
      // An entry in the list of faults can also stand for a successful answer: status 200 with a
      // body made up here.
      sandbox.faults.add({ path: '/recipients', status: 200, body });
      await startAs(page, 'ana@kelda.test');
      await openTopUps(page);
      await inView(page, '#thirdPartyRecharge').click();
      const { displayId = '' } = sandbox.state.customer('carla')?.lines[0].account ?? {};
      // Typing key by key, unlike `fill`, lets the field react to each digit, so a field that cuts
      // off or drops digits would show it in the next check.
      await inView(page, '#phoneNo').pressSequentially(`0${displayId}`);
      await expect(inView(page, '#phoneNo')).toHaveValue(`0${displayId}`);
      await inView(page, '#thirdPartyContinueBtn').click();
      // The zero was accepted while typing, but the number that is used no longer has it.
      await expect(inView(page, '#labelPhoneNumber')).toHaveText(displayId);
    });
  }
});
