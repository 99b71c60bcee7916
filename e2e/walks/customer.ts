import type { BrowserContext, Locator, Page, Request } from '@playwright/test';
import type { PaymentStep } from '@core/names/payment-steps';
import type { Outcome } from '@core/payment/payment-facts';
import type { Sandbox } from '../../sandbox/server';
import { PASSWORD } from '../../sandbox/world/customers';
import { CODE } from '../../sandbox/world/messages';
import type { Charge, Purchase } from '../../sandbox/world/purchase-types';
import { openSession, signInHere, signOut } from '../app';
import type { Mishap } from './mishaps';
import type { Way } from './ways';

type Step = Exclude<PaymentStep, 'heLogin'>;
type Question = 'code' | 'automaticPayment' | 'recommendation' | 'alert' | 'transfer' | 'severalBills';

/**
 * Where a customer can stand, what they see there, and what they press to go on: the first of these that can be pressed.
 * What covers the others comes first. The compiler asks for every step of a payment.
 */
const places: Record<Question | Step, readonly [page: string, ...press: string[]]> = {
  code: ['kelda-verify-code', '#verifyCodeSubmit'],
  automaticPayment: ['kelda-auto-payment-question', '#rejectAutoPayment'],
  recommendation: ['kelda-recommended-offer', '#dismissRecommendedOffer'],
  alert: ['ion-alert', '#CERRARBtn', 'button:last-child'],
  summary: ['kelda-payment-summary'],
  loans: ['kelda-loan-package', '#buyPackage0'],
  choice: ['kelda-choose-payment-method', '#retryOrderDetails'],
  cardStep: ['kelda-bill-pay', '#continueToPayBill', '#showVerifySection', 'button#addNewCard'],
  accountStep: ['kelda-choose-nequi-payment', '#showVerifySection'],
  bankForm: ['kelda-savings-account', '#continueWithSavingsAccount'],
  verification: ['kelda-verify-detail', '#showPaymentSummary'],
  invoiceData: ['kelda-invoice-details', '#updateInvoiceDetails'],
  qr: ['kelda-qr-payment', '#finishQr'],
  progress: ['kelda-transaction-progress', '#confirmAccount', '#retryPaymentStatus', '#redirectBackToCompras'],
  transfer: ['kelda-transfer-balance', '#submitTransfer'],
  severalBills: ['kelda-multiple-account-payment-details', '#payBills'],
};
/** "outside": on the page of a bank; "start": where nothing is being paid. */
export type Place = keyof typeof places | 'outside' | 'start';

/** What they answer, by what a field is called. */
const answers: [asked: RegExp, answer: (customer: Customer) => string][] = [
  [/cardNumber/, () => '4111111111111111'],
  [/expDate/, () => '1230'],
  [/cvc|cvv/i, () => '123'],
  [/PIN/, () => '1234'],
  [/código/i, () => CODE],
  [/contraseña/i, () => PASSWORD],
  [/correo/i, () => 'cliente@kelda.test'],
  [/documento|nit/i, () => '1020304050'],
  [/norvo que recibe/i, ({ wanted }) => wanted?.receiver.account.displayId ?? ''],
  [/valor a transferir/i, ({ wanted }) => String(wanted?.amount)],
  [/celular|cuenta|número|teléfono/i, ({ phone }) => phone],
  [/./, () => 'Ana Morales'],
];

/** The end of a payment has a picture. */
const pictures: [name: string, Outcome][] = [
  ['ok.png', 'success'],
  ['warning.svg', 'warning'],
  ['failure.svg', 'failed'],
];

/** What banners and short messages mean to who reads them. */
const meanings: [words: RegExp, Outcome][] = [
  [/no ha finalizado|no fue/i, 'failed'],
  [/proceso|en curso|revisa|verificando|tardando/i, 'warning'],
  [/éxito|exitosa|¡listo!|ya está activo/i, 'success'],
  [/error|no pudimos|no se pudo|no es posible|rechaz|inténtalo|intenta de nuevo/i, 'failed'],
];

/** What stood on the page that they pressed on, and how much had been charged before. */
interface Press {
  place: Place;
  text: string;
  charged: number;
}

/** What the app said of the payment, and how much had been charged by then. */
interface Told {
  outcome: Outcome;
  text: string;
  charged: number;
}

interface Sight {
  place: Place;
  text: string;
  isBusy: boolean;
  notes: string[];
  end?: Outcome;
}

/** A person who wants one thing, and goes from page to page by what these offer until they know that they have it. */
export class Customer {
  readonly presses: Press[] = [];
  readonly told: Told[] = [];
  /** The mishap has struck. */
  isStruck = false;
  /** Another customer has the app. */
  isSignedOut = false;
  /** Where they have been, and what was asked of the back ends: where a mishap can strike. */
  readonly met = new Set<string>();
  /** The page before them: the app, or a window that it has opened. */
  page: Page;
  readonly wanted: Purchase | undefined;
  /** What stood there at their last look. */
  private read: readonly string[] = [];
  /** Requests without an answer yet. */
  private readonly out = new Set<Request>();
  private readonly patience = Date.now() + 90_000;

  constructor(
    readonly context: BrowserContext,
    private readonly app: Page,
    readonly sandbox: Sandbox,
    readonly way: Way,
    private readonly mishap: Mishap,
  ) {
    this.page = app;
    way.errand.prepare?.(sandbox.state);
    this.wanted = way.errand.purchase(sandbox.state);
    this.watch(app);
    // The machine may be busy with others.
    context.setDefaultTimeout(15_000);
    context.setDefaultNavigationTimeout(30_000);
    if (mishap.fault) sandbox.faults.add(mishap.fault);
  }

  /** A request has no answer yet. */
  get isWaiting(): boolean {
    return this.out.size > 0;
  }

  get phone(): string {
    const { state } = this.sandbox;
    const line = state.customer(this.way.errand.user)?.lines.find(({ account }) => account.msisdn);
    return (line ?? state.customer('ana')?.lines[0])?.account.displayId ?? '';
  }

  /** For what they wanted. */
  get charges(): readonly Charge[] {
    const { state } = this.sandbox;
    const { got } = this.way.errand;
    if (got) return got(state);
    const { kind, receiver, offer, bills } = this.wanted ?? {};
    const lines = bills?.map(({ line }) => line) ?? [receiver];
    const numbers = lines.flatMap((line) => [line?.account.msisdn, line?.account.billingAccountId]);
    return state.charges.filter(
      (charge) =>
        numbers.includes(charge.receiver) &&
        // An emergency loan is balance with which they can buy it.
        (charge.method === 'emergencyLoan' || (charge.kind === kind && charge.offerId === offer?.id)),
    );
  }

  /** Buys it, and again as long as they must think that they don't have it. */
  async getIt(): Promise<void> {
    for (let attempts = 0; attempts < 4; attempts++) {
      await this.way.errand.begin(this.app, this.sandbox.state);
      let end = await this.goOn();
      if (end === 'success') return;
      if (end !== 'failed') end = await this.startAnew();
      // Who reads that it may be paid looks whether it is.
      if (end === 'success' || (end === 'warning' && this.charges.length)) return;
      if (end === 'failed') await this.startAnew();
    }
  }

  /** For who reads of a walk that went wrong. */
  story(): string {
    const { presses, told, charges, sandbox } = this;
    const asked = sandbox.requests.all().filter(({ url }) => /\/payment\/|orderdetails|acquiredoffers|loans/.test(url));
    return [
      ...presses.map(({ place, charged }) => `pressed at "${place}" (${charged} charged)`),
      ...told.map(({ outcome, text, charged }) => `told "${outcome}" (${charged} charged): ${text.slice(0, 200)}`),
      ...charges.map((charge) => `charged ${JSON.stringify(charge)}`),
      ...asked.map(({ method, url, status }) => `${method} ${url.replace(/^.*v2.0/, '')} ${status}`),
    ].join('\n');
  }

  /** Opens the app another time, signs in where they have to, and hears what became of the payment. */
  private async startAnew(): Promise<Outcome | undefined> {
    this.page = this.app;
    await this.page.goto('/');
    if (this.isSignedOut) await signOut(this.page);
    this.isSignedOut = false;
    const signIn = this.page.locator('#goToLogin');
    await signIn
      .or(this.page.getByRole('button', { name: 'Mi perfil' }))
      .first()
      .waitFor();
    if (await signIn.isVisible()) {
      await signInHere(this.page, `${this.way.errand.user}@kelda.test`);
      await this.page.waitForURL(openSession);
    }
    const end = await this.goOn();
    // The menu is there before the first answers, which may say that the session has ended.
    if (!end && this.page.url().includes('/ingresar')) return this.startAnew();
    return end ?? this.told.at(-1)?.outcome;
  }

  /** Until the end is told, or nothing is being paid any more. */
  private async goOn(): Promise<Outcome | undefined> {
    const before = this.presses.length;
    while (Date.now() < this.patience) {
      const heard = this.told.length;
      const sight = await this.look();
      this.met.add(sight.place);
      const { end } = sight;
      if (end || sight.place === 'start') return end;
      // It may be told above a page that could pay again.
      if (this.charges.length && this.told.slice(heard).some(({ outcome }) => outcome === 'success')) return 'success';
      // Where nothing moves, however often they press, they leave.
      const pressed = this.presses
        .slice(before)
        .filter(({ place, text }) => place === sight.place && text === sight.text);
      if (pressed.length > 2) return undefined;
      if (await this.meetMishap('before', sight.place)) continue;
      this.slowDown(sight.place);
      // What has gone meanwhile can't be filled or pressed: they look again.
      await this.press(sight).catch(() => undefined);
      await this.meetMishap('after', sight.place);
      await this.waitForChange(sight);
    }
    throw new Error('They never hear how it ended');
  }

  /** What happens right after a press finds that still at work. */
  private slowDown(place: Place): void {
    const { at, moment } = this.mishap;
    if (this.isStruck || at !== place || moment !== 'after') return;
    for (const method of ['POST', 'PUT']) this.sandbox.faults.add({ path: '/api/', method, delay: 700, times: 1 });
    this.sandbox.faults.add({ path: '/status?', delay: 700, times: 1 });
  }

  private async meetMishap(moment: Mishap['moment'], place: Place): Promise<boolean> {
    const { mishap } = this;
    if (this.isStruck || mishap.at !== place || mishap.moment !== moment) return false;
    this.isStruck = true;
    await mishap.happens?.(this);
    return true;
  }

  /** What comes above a page is newer than what that says. */
  private hear({ end, text, notes }: Sight): void {
    const told = notes.flatMap((note) => {
      const [, outcome] = meanings.find(([words]) => words.test(note)) ?? [];
      return outcome ? [{ outcome, text: note }] : [];
    });
    if (end) told.unshift({ outcome: end, text });
    const news = told.filter((one) => !this.read.includes(one.text));
    this.told.push(...news.map((one) => ({ ...one, charged: this.charges.length })));
    this.read = told.map((one) => one.text);
  }

  // What they see

  /** In another tab, until nothing comes there any more. Once it is closed, the app is before them again. */
  async readOn(page: Page): Promise<void> {
    this.watch(page);
    this.page = page;
    await this.look();
  }

  private watch(page: Page): void {
    const { path, method } = this.mishap.fault ?? {};
    const end = (request: Request) => this.out.delete(request);
    page.on('request', (request) => {
      this.out.add(request);
      this.met.add(`${request.method()} ${request.url()}`);
      if (path && request.url().includes(path) && (!method || method === request.method())) this.isStruck = true;
    });
    page.on('requestfinished', end);
    page.on('requestfailed', end);
    page.on('popup', (opened) => {
      this.watch(opened);
      this.page = opened;
    });
    page.on('close', () => (this.page = this.app));
  }

  /** Once the page has come to rest. */
  private async look(): Promise<Sight> {
    let last: Sight | undefined;
    for (let still = 0; Date.now() < this.patience;) {
      const sight = await this.see();
      if (sight) this.hear(sight);
      const isStill = sight && !sight.isBusy && !this.out.size && sight.text === last?.text;
      still = isStill ? still + 1 : 0;
      // Where nothing is being paid it must be certain that nothing comes any more.
      if (isStill && still > (sight.place === 'start' ? 20 : 0)) return sight;
      last = sight;
      await this.pass();
    }
    throw new Error(`The page doesn't come to rest: ${last?.text}`);
  }

  /** A moment; where nothing but time is missing, a longer one. */
  private async pass(): Promise<void> {
    await new Promise((done) => setTimeout(done, 40));
    if (!this.out.size) await this.page.clock.runFor(200).catch(() => undefined);
  }

  /** Nothing while one page gives way to another. */
  private see(): Promise<Sight | undefined> {
    const isOutside = /\/processor\/|bancard\.html/.test(this.page.url());
    return (isOutside ? this.seeOutside() : this.seeApp()).catch(() => undefined);
  }

  private async seeOutside(): Promise<Sight> {
    const texts = await Promise.all(this.page.frames().map((frame) => frame.locator('body').innerText()));
    const text = texts.join('').trim();
    return { place: 'outside', text, isBusy: !text, notes: [] };
  }

  private async seeApp(): Promise<Sight> {
    const { picture, ...sight } = await this.page.evaluate((places) => {
      const seen = (selector: string) =>
        [...document.querySelectorAll<HTMLElement>(selector)].filter(
          (element) =>
            element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
            !element.closest('.ion-page-hidden, .ion-page-invisible'),
        );
      const [place, page] = places
        .map(([name, [selector]]) => [name, seen(selector).at(-1)] as const)
        .find(([, element]) => element) ?? ['start', document.body];
      const notes = seen(
        'kelda-alert [role=alert], kelda-pending-warnings [role=alert], ion-toast, kelda-verify-code [role=alert], ion-alert',
      );
      return {
        place: place as Place,
        text: page?.innerText ?? '',
        // Before the app is drawn there is nothing to press.
        isBusy: seen('ion-loading, [aria-busy=true]').length > 0 || !seen('button, ion-button').length,
        notes: notes.map((element) => element.innerText || element.shadowRoot?.textContent || ''),
        picture: seen('kelda-payment-summary .result img')[0]?.getAttribute('src') ?? '',
      };
    }, Object.entries(places));
    const [, end] = pictures.find(([name]) => picture.includes(name)) ?? [];
    return { ...sight, end };
  }

  private async waitForChange({ place, text }: Sight): Promise<void> {
    for (let waited = 0; waited < 60; waited++) {
      const now = await this.see();
      if (!now || now.isBusy || now.place !== place || now.text !== text) return;
      await this.pass();
    }
  }

  // What they do

  private async press({ place, text }: Sight): Promise<void> {
    const note = (seen: string) => this.presses.push({ place, text: seen, charged: this.charges.length });
    if (place === 'outside') {
      note(text);
      return this.payOutside();
    }
    if (place === 'start') return;
    const [page, ...buttons] = places[place];
    const root = this.page.locator(`${page}:visible`).last();
    const { tap, wish } = this.way.errand;
    const wished = place === 'choice' && wish ? root.getByLabel(wish) : undefined;
    if (await wished?.count()) await wished?.check();
    // What the page has to say about the payment comes before all else on it.
    const goOn = root.locator('kelda-alert').getByRole('button', { name: 'CONTINUAR' });
    if (await goOn.count()) {
      note(text);
      return this.click(goOn);
    }
    if (tap) buttons.unshift(tap);
    else if (place === 'choice') {
      const method = root.getByRole('button', { name: this.way.label });
      if (await method.count()) {
        note(text);
        return this.click(method);
      }
    }
    if (place === 'qr') await this.scan();
    // A question that comes too soon is held back.
    if (place === 'progress') await this.page.clock.runFor(11_000);
    await this.fill(root);
    // An alert lets them read on what stands behind it.
    note(await (place === 'alert' ? this.page.locator('body') : root).innerText());
    for (const button of buttons) {
      const found = root.locator(`${button}:visible:not([disabled], [aria-disabled=true])`);
      if (await found.count()) return this.click(found.last());
    }
  }

  private click(button: Locator): Promise<void> {
    return button.click({ clickCount: this.mishap.pressesTwice ? 2 : 1 });
  }

  /** All that is asked and not answered yet. */
  private async fill(root: Locator): Promise<void> {
    const choices = root.locator('input[type=radio]:visible');
    if ((await choices.count()) && !(await root.locator('input[type=radio]:checked').count()))
      await choices.first().check();
    for (const field of await root.locator('input:visible, select:visible').all()) {
      const { type, value, asked, isList } = await field.evaluate((element: HTMLInputElement | HTMLSelectElement) => ({
        type: element.type,
        value: element.value,
        asked: [element.id, ...Array.from(element.labels ?? [], (label) => label.innerText)].join(' '),
        isList: Boolean(element.closest('kelda-auto-complete')),
      }));
      if (['radio', 'checkbox'].includes(type) || (value && value !== '0')) continue;
      if (isList) {
        await field.click();
        await root.locator('[role=option]').first().click();
      } else if (type === 'select-one') {
        await field.selectOption({ index: 1 });
      } else {
        const [, answer] = answers.find(([pattern]) => pattern.test(asked)) ?? [];
        await field.fill(answer?.(this) ?? '');
      }
    }
  }

  /** With the app of a bank. */
  private async scan(): Promise<void> {
    const order = [...this.sandbox.state.orders.keys()].at(-1) ?? '';
    await this.page.request.post('/backend/processor/bank', { form: { order, choice: 'pay' }, maxRedirects: 0 });
  }

  private async payOutside(): Promise<void> {
    const pay = /^(Pagar|Autorizar el pago|Registrar)$/i;
    // A window that was loaded anew may not close by itself.
    const [last, now] = this.presses.slice(-2);
    const hasPaid = this.page !== this.app && last?.place === 'outside' && (now?.charged ?? 0) > last.charged;
    for (const frame of hasPaid ? [] : this.page.frames()) {
      const button = frame.getByRole('button', { name: pay }).or(frame.getByRole('link', { name: pay }));
      if (await button.count()) return this.click(button.first());
    }
    // All is done there.
    await this.page.close();
  }
}
