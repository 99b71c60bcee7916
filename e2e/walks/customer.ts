import type { BrowserContext, Locator, Page, Request } from '@playwright/test';
import type { PaymentStep } from '@core/names/payment-steps';
import type { Outcome } from '@core/payment/payment-facts';
import type { Sandbox } from '../../sandbox/server';
import { PASSWORD } from '../../sandbox/world/customers';
import { CODE } from '../../sandbox/world/messages';
import type { Charge, Purchase } from '../../sandbox/world/purchase-types';
import { signedInUrl, signInHere, signOut } from '../app';
import type { Mishap } from './mishaps';
import type { OwnBrowser } from './own-browser';
import { tellHidden } from './second-purchases';
import { type Way, otherWayToPay } from './ways';

type Step = Exclude<PaymentStep, 'heLogin'>;
type Question = 'code' | 'automaticPayment' | 'recommendation' | 'alert' | 'transfer' | 'severalBills';

/**
 * Pages and dialogs of a payment, each with the selector that identifies it and the selectors of its buttons to
 * continue. The customer presses the first button that is enabled. Dialogs come first, because they cover pages.
 */
const screens: Record<Question | Step, readonly [page: string, ...press: string[]]> = {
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
/**
 * Page or dialog that the customer sees. "outside" is the page of a bank; "start" is any page that belongs to no
 * payment.
 */
export type ScreenName = keyof typeof screens | 'outside' | 'start';

/** Texts that the customer types, by the label or id of the field. */
const typedTexts: [asked: RegExp, answer: (customer: Customer) => string][] = [
  [/cardNumber/, () => '4111111111111111'],
  [/expDate/, () => `12${String(new Date().getFullYear() + 4).slice(-2)}`],
  [/cvc|cvv/i, () => '123'],
  [/PIN/, () => '1234'],
  [/código/i, () => CODE],
  [/contraseña/i, () => PASSWORD],
  [/correo/i, () => 'cliente@kelda.test'],
  [/documento|nit/i, () => '1020304050'],
  [/norvo que recibe/i, ({ purchase }) => purchase?.receiver.account.displayId ?? ''],
  [/valor a transferir/i, ({ purchase }) => String(purchase?.amount)],
  [/celular|cuenta|número|teléfono/i, ({ phone }) => phone],
  [/./, () => 'Ana Morales'],
];

/** Pictures in the summary, with the outcome that each stands for. */
const pictureOutcomes: [name: string, Outcome][] = [
  ['ok.png', 'success'],
  ['warning.svg', 'warning'],
  ['failure.svg', 'failed'],
];

/** Words in banners and toasts, with the outcome that they announce to the customer. */
const messageOutcomes: [words: RegExp, Outcome][] = [
  [/no ha finalizado|no fue|no pagaste/i, 'failed'],
  [/proceso|en curso|revisa|verificando|tardando/i, 'warning'],
  [/éxito|exitosa|¡listo!|ya está activo/i, 'success'],
  [/error|no pudimos|no se pudo|no es posible|rechaz|inténtalo|intenta de nuevo/i, 'failed'],
];

/** Click of the simulated customer on a button, with the text of the page and the number of earlier charges. */
interface Press {
  screen: ScreenName;
  text: string;
  charged: number;
}

/** Outcome of a payment that the app has shown, with its text and the number of charges since the walk began. */
interface ShownOutcome {
  outcome: Outcome;
  text: string;
  charged: number;
  /** Time at which it appeared, by the clock of the page. */
  since: number;
  /** True once it was in sight for the time that reading takes. */
  isRead: boolean;
}

/** Milliseconds for which a message has to be in sight until the customer has read it. */
const READING_TIME = 1000;

/** Ends the first purchase of a customer who will buy the same thing again. */
class Interruption extends Error {}

interface PageState {
  screen: ScreenName;
  text: string;
  isBusy: boolean;
  messages: string[];
  /** Time of the page's clock. */
  time: number;
  end?: Outcome;
}

const withoutCountdown = (pageState: PageState | undefined) => pageState?.text.replaceAll(/\d+:\d\d/g, '');

/** Simulates a customer who wants to make one purchase, and follows the app's pages until these say that it is done. */
export class Customer {
  readonly presses: Press[] = [];
  readonly told: ShownOutcome[] = [];
  /** True once the problem that this test provokes (`mishap`) has occurred. */
  isStruck = false;
  /** True after somebody else has signed in in the same browser, which ends this customer's session. */
  isSignedOut = false;
  /** Visited pages and sent requests. They show which problems can occur during this purchase. */
  readonly met = new Set<string>();
  /** The page that the customer looks at: the app, or a window that it has opened. */
  page: Page;
  readonly purchase: Purchase | undefined;
  /** Payment method of the first purchase. `way` changes if the customer buys the same thing again. */
  readonly firstWay: Way;
  /** Messages about the payment that were visible when the customer last looked. */
  private lastMessages: readonly string[] = [];
  /** Requests that have no answer yet. */
  private readonly openRequests = new Set<Request>();
  private readonly deadline = Date.now() + 90_000;
  /** Sends the answer to the request that the sandbox holds back. Undefined while it holds none. */
  private release?: () => void;
  /** True after the mishap, when the customer buys the same thing again. */
  private isBuyingAgain = false;

  constructor(
    public context: BrowserContext,
    private app: Page,
    readonly sandbox: Sandbox,
    public way: Way,
    readonly mishap: Mishap,
    private readonly ownBrowser?: OwnBrowser,
  ) {
    this.page = app;
    this.firstWay = way;
    way.errand.prepare?.(sandbox.state);
    this.purchase = way.errand.purchase(sandbox.state);
    this.useApp(app);
    if (mishap.fault) sandbox.faults.add(mishap.fault);
    if (mishap.during) this.holdBack(mishap.during);
  }

  /** Continues in another browser tab, or in a browser that was started anew. */
  useApp(app: Page): void {
    this.context = app.context();
    this.app = app;
    this.page = app;
    this.openRequests.clear();
    this.watch(app);
    // Wait longer than usual for pages and buttons, because the machine may be busy with other tests.
    this.context.setDefaultTimeout(15_000);
    this.context.setDefaultNavigationTimeout(30_000);
  }

  /** True while at least one request has no answer yet. */
  get isWaiting(): boolean {
    return this.openRequests.size > 0;
  }

  get phone(): string {
    const { state } = this.sandbox;
    const line = state.customer(this.way.errand.user)?.lines.find(({ account }) => account.msisdn);
    return (line ?? state.customer('ana')?.lines[0])?.account.displayId ?? '';
  }

  /** All charges for the purchase that the customer wanted to make. */
  get charges(): readonly Charge[] {
    const { state } = this.sandbox;
    const { received } = this.way.errand;
    if (received) return received(state);
    const { kind, receiver, offer, bills } = this.purchase ?? {};
    const lines = bills?.map(({ line }) => line) ?? [receiver];
    const numbers = lines.flatMap((line) => [line?.account.msisdn, line?.account.billingAccountId]);
    return state.charges.filter(
      (charge) =>
        numbers.includes(charge.receiver) &&
        // Count an emergency loan as the purchase, because it gives the line the balance to buy the package with.
        (charge.method === 'emergencyLoan' || (charge.kind === kind && charge.offerId === offer?.id)),
    );
  }

  /** Makes the purchase, and tries again as long as the app says that it has failed. */
  async getIt(): Promise<void> {
    if (this.mishap.buysAgain) return this.getItTwice();
    for (let attempts = 0; attempts < 4; attempts++) {
      await this.way.errand.begin(this.app, this.sandbox.state);
      let end = await this.followPages();
      if (end === 'success') return;
      if (end !== 'failed') end = await this.reopenApp();
      // If the app shows a warning, the outcome is unknown. The customer then repeats the purchase only if nothing was
      // charged.
      if (end === 'success' || (end === 'warning' && this.charges.length)) return;
      if (end === 'failed') await this.reopenApp();
    }
  }

  /** True if they have read that they were charged, or that they may have been. */
  private get isInformed(): boolean {
    return this.told.some(({ isRead, charged, outcome }) => isRead && charged && outcome !== 'failed');
  }

  /** True while a message is in sight that the customer hasn't read yet. Nobody buys the same thing again before. */
  private get isReading(): boolean {
    return this.isBuyingAgain && this.told.some(({ isRead, text }) => !isRead && this.lastMessages.includes(text));
  }

  /** Makes the purchase until the mishap occurs, then begins anew, like a customer who thinks that nothing was bought. */
  private async getItTwice(): Promise<void> {
    try {
      await this.way.errand.begin(this.app, this.sandbox.state);
      await this.followPages();
    } catch (reason) {
      if (!(reason instanceof Interruption)) throw reason;
    }
    if (!this.isStruck) return;
    const { release } = this;
    this.release = undefined;
    await this.mishap.happens?.(this);
    release?.();
    await this.buyAgain();
    if (this.told.at(-1)?.outcome === 'warning') await this.learnOutcome();
  }

  /** Returns to the browser tab that made the payment, or opens the app later. Both know more than the warning said. */
  private async learnOutcome(): Promise<void> {
    const [firstTab] = this.context.pages();
    if (firstTab === this.app) return void (await this.reopenApp());
    await tellHidden([firstTab], false);
    this.useApp(firstTab);
    await this.readSettledPage();
  }

  /**
   * Buys the same thing again, with another payment method if there is one. Stops as soon as the customer has read that
   * they have paid, or has paid twice.
   */
  private async buyAgain(): Promise<void> {
    const first = this.way;
    this.way = otherWayToPay(first);
    this.isBuyingAgain = true;
    const isPaidElsewhere = (screen: ScreenName) =>
      this.way === first ? ['outside', 'progress'].includes(screen) : screen !== 'choice';
    let isBegun = false;
    for (let steps = 0; steps < 40; steps++) {
      const pageState = await this.readSettledPage();
      const { screen, end } = pageState;
      if (this.isInformed || new Set(this.charges.map(({ order }) => order)).size > 1) return;
      if (screen === 'start' || end) {
        if (!(await this.beginAgain())) {
          const charged = this.charges.length;
          this.told.push({ outcome: 'success', text: 'The bill is shown as paid', charged, since: 0, isRead: true });
          return;
        }
        isBegun = true;
      } else if (!isBegun && screen !== 'alert' && isPaidElsewhere(screen)) {
        await this.leavePage();
      } else {
        isBegun ||= screen !== 'alert';
        await this.press(pageState).catch(() => undefined);
        await this.waitForChange(pageState);
      }
    }
  }

  /** Returns to the shop and begins the purchase anew. Returns false if the app says that there is nothing to pay. */
  private async beginAgain(): Promise<boolean> {
    const tabs = this.page.getByRole('button', { name: 'Compras', exact: true }).locator('visible=true');
    for (let pages = 0; pages < 3 && !(await tabs.count()); pages++) await this.leavePage();
    const begin = this.way.errand.begin(this.app, this.sandbox.state).then(() => true);
    const isPaid = this.page
      .getByText('Tu factura está pagada')
      .locator('visible=true')
      .waitFor()
      .then(() => false);
    isPaid.catch(() => undefined);
    begin.catch(() => undefined);
    return Promise.any([begin, isPaid]);
  }

  /** Leaves a page by its own button, or by opening the app anew if it has none. */
  private async leavePage(): Promise<void> {
    const { page } = this;
    const button = page
      .locator('#closeConfirmation, #redirectBackToCompras')
      .or(page.getByRole('button', { name: 'Volver' }))
      .locator('visible=true');
    const isClicked = await button
      .last()
      .click({ timeout: 1000 })
      .then(
        () => true,
        () => false,
      );
    if (isClicked) return;
    if (page !== this.app) await page.close();
    await this.app.goto('/');
  }

  /** Ends the process of the browser, and opens the app in a new one. */
  async restartBrowser(): Promise<void> {
    if (!this.ownBrowser) throw new Error('The customer has no browser of their own');
    this.useApp(await this.ownBrowser.restart());
  }

  /** Waits until the app shows a message about a payment, but not until the customer has read it. */
  async waitForMessage(): Promise<void> {
    const before = this.told.length;
    for (let waited = 0; waited < 60 && this.told.length === before; waited++) {
      const pageState = await this.readPage();
      if (pageState) this.recordOutcomes(pageState);
      await this.letTimePass();
    }
  }

  /** Makes the sandbox hold back the answer to a request, and notes when the request was handled. */
  private holdBack({ earlier = 0, ...request }: NonNullable<Mishap['during']>): void {
    const { faults } = this.sandbox;
    const { method, path } = request;
    if (earlier) faults.add({ method, path, times: earlier });
    const beforeAnswer = () =>
      new Promise<void>((release) => {
        this.isStruck = true;
        this.release = release;
      });
    faults.add({ ...request, beforeAnswer, times: 1 });
  }

  /**
   * Lists the simulated customer's clicks, the messages seen, charges and payment requests, to explain a failed test.
   */
  story(): string {
    const { presses, told, charges, sandbox } = this;
    const asked = sandbox.requests.all().filter(({ url }) => /\/payment\/|orderdetails|acquiredoffers|loans/.test(url));
    return [
      ...presses.map(({ screen, charged }) => `pressed at "${screen}" (${charged} charged)`),
      ...told.map(({ outcome, text, charged }) => `told "${outcome}" (${charged} charged): ${text.slice(0, 200)}`),
      ...charges.map((charge) => `charged ${JSON.stringify(charge)}`),
      ...asked.map(({ method, url, status }) => `${method} ${url.replace(/^.*v2.0/, '')} ${status}`),
    ].join('\n');
  }

  /** Opens the app again and signs in if necessary. Returns the outcome of the payment, as the app shows it. */
  private async reopenApp(): Promise<Outcome | undefined> {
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
      await this.page.waitForURL(signedInUrl);
    }
    const end = await this.followPages();
    // Sign in again if the app has returned to the sign-in page: the back end's first answers can end the session after
    // the menu has appeared.
    if (!end && this.page.url().includes('/ingresar')) return this.reopenApp();
    return end ?? this.told.at(-1)?.outcome;
  }

  /**
   * Follows the pages until the outcome of the payment is shown, or until the customer is on a page that belongs to no
   * payment.
   */
  private async followPages(): Promise<Outcome | undefined> {
    const before = this.presses.length;
    while (Date.now() < this.deadline) {
      const toldBefore = this.told.length;
      const pageState = await this.readSettledPage();
      this.met.add(pageState.screen);
      const { end } = pageState;
      if (end || pageState.screen === 'start') return end;
      // Stop paying if a message says that the payment succeeded, even if the page behind it still offers to pay.
      if (this.charges.length && this.told.slice(toldBefore).some(({ outcome }) => outcome === 'success'))
        return 'success';
      // The customer gives up on a page that doesn't change after three presses.
      const pressed = this.presses
        .slice(before)
        .filter(({ screen, text }) => screen === pageState.screen && text === pageState.text);
      if (pressed.length > 2) return undefined;
      if (await this.provokeMishap('before', pageState.screen)) continue;
      this.slowDown(pageState.screen);
      // Ignore a failed press, because the field or button may have disappeared. The loop then reads the page again.
      await this.press(pageState).catch(() => undefined);
      await this.provokeMishap('after', pageState.screen);
      await this.waitForChange(pageState);
    }
    throw new Error('They never hear how it ended');
  }

  /**
   * Delays the answers to the next click. A problem that the test causes right after the click then occurs before the
   * answers arrive.
   */
  private slowDown(screen: ScreenName): void {
    const { at, moment } = this.mishap;
    if (this.isStruck || at !== screen || moment !== 'after') return;
    for (const method of ['POST', 'PUT']) this.sandbox.faults.add({ path: '/api/', method, delay: 700, times: 1 });
    this.sandbox.faults.add({ path: '/status?', delay: 700, times: 1 });
  }

  private async provokeMishap(moment: Mishap['moment'], screen: ScreenName): Promise<boolean> {
    const { mishap } = this;
    if (this.isStruck || mishap.at !== screen || mishap.moment !== moment) return false;
    this.isStruck = true;
    if (mishap.buysAgain) throw new Interruption();
    await mishap.happens?.(this);
    return true;
  }

  /**
   * Records the payment outcomes that have appeared since the customer last looked, oldest first: the one of the page
   * itself, then those in messages above the page.
   */
  private recordOutcomes({ end, text, messages, time }: PageState): void {
    const shown = messages.flatMap((message) => {
      const [, outcome] = messageOutcomes.find(([words]) => words.test(message)) ?? [];
      return outcome ? [{ outcome, text: message }] : [];
    });
    if (end) shown.unshift({ outcome: end, text });
    const newOutcomes = shown.filter((one) => !this.lastMessages.includes(one.text));
    this.told.push(...newOutcomes.map((one) => ({ ...one, charged: this.charges.length, since: time, isRead: false })));
    this.lastMessages = shown.map((one) => one.text);
    for (const one of this.told)
      if (this.lastMessages.includes(one.text) && time - one.since >= READING_TIME) one.isRead = true;
  }

  /** Reads another browser tab until it stops changing. The customer returns to the first one when that tab closes. */
  async readTab(page: Page): Promise<void> {
    this.watch(page);
    this.page = page;
    await this.readSettledPage();
  }

  private watch(page: Page): void {
    const { path, method } = this.mishap.fault ?? {};
    const end = (request: Request) => this.openRequests.delete(request);
    page.on('request', (request) => {
      this.openRequests.add(request);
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

  /** Waits until the page stops changing, and returns what it shows. */
  private async readSettledPage(): Promise<PageState> {
    let last: PageState | undefined;
    for (let still = 0; Date.now() < this.deadline;) {
      const pageState = await this.readPage();
      if (pageState) this.recordOutcomes(pageState);
      const isSame = pageState && !pageState.isBusy && withoutCountdown(pageState) === withoutCountdown(last);
      still = isSame && !this.openRequests.size && !this.isReading ? still + 1 : 0;
      if (pageState && still > this.patienceAt(pageState.screen)) return pageState;
      last = pageState;
      await this.letTimePass();
    }
    throw new Error(`The page doesn't come to rest: ${last?.text}`);
  }

  /** Returns how often a page has to be unchanged until the customer goes on. */
  private patienceAt(screen: ScreenName): number {
    // Nobody reads a page in less than a second.
    if (this.isBuyingAgain) return 5;
    // On a page that belongs to no payment, wait longer: a message about the payment's outcome may still appear.
    return screen === 'start' ? 20 : 0;
  }

  /** Waits a moment. If no request is open, the page's clock runs faster, so that its timers end soon. */
  private async letTimePass(): Promise<void> {
    if (this.release) throw new Interruption();
    await new Promise((done) => setTimeout(done, 40));
    if (!this.openRequests.size) await this.page.clock.runFor(200).catch(() => undefined);
  }

  /** Returns what the page shows at this moment, such as its text and messages. Undefined during a page transition. */
  private readPage(): Promise<PageState | undefined> {
    const isOutside = /\/processor\/|bancard\.html/.test(this.page.url());
    return (isOutside ? this.readOutsidePage() : this.readAppPage()).catch(() => undefined);
  }

  private async readOutsidePage(): Promise<PageState> {
    const texts = await Promise.all(this.page.frames().map((frame) => frame.locator('body').innerText()));
    const text = texts.join('').trim();
    return { screen: 'outside', text, isBusy: !text, messages: [], time: 0 };
  }

  private async readAppPage(): Promise<PageState> {
    const { picture, ...pageState } = await this.page.evaluate((screens) => {
      const seen = (selector: string) =>
        [...document.querySelectorAll<HTMLElement>(selector)].filter(
          (element) =>
            element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) &&
            !element.closest('.ion-page-hidden, .ion-page-invisible'),
        );
      const [screen, page] = screens
        .map(([name, [selector]]) => [name, seen(selector).at(-1)] as const)
        .find(([, element]) => element) ?? ['start', document.body];
      const messages = seen(
        'kelda-alert [role=alert], kelda-pending-warnings [role=alert], ion-toast, kelda-verify-code [role=alert], ion-alert',
      );
      return {
        screen: screen as ScreenName,
        text: page?.innerText ?? '',
        // Treat a page without buttons as busy, because it is still being drawn.
        isBusy: seen('ion-loading, [aria-busy=true]').length > 0 || !seen('button, ion-button').length,
        messages: messages.map((element) => element.innerText || element.shadowRoot?.textContent || ''),
        time: Date.now(),
        picture: seen('kelda-payment-summary .result img')[0]?.getAttribute('src') ?? '',
      };
    }, Object.entries(screens));
    const [, end] = pictureOutcomes.find(([name]) => picture.includes(name)) ?? [];
    return { ...pageState, end };
  }

  private async waitForChange({ screen, text }: PageState): Promise<void> {
    for (let waited = 0; waited < 60; waited++) {
      const now = await this.readPage();
      if (!now || now.isBusy || now.screen !== screen || now.text !== text) return;
      await this.letTimePass();
    }
  }

  private async press({ screen, text }: PageState): Promise<void> {
    const note = (seen: string) => this.presses.push({ screen, text: seen, charged: this.charges.length });
    if (screen === 'outside') {
      note(text);
      return this.payOutside();
    }
    if (screen === 'start') return;
    const [page, ...buttons] = screens[screen];
    const root = this.page.locator(`${page}:visible`).last();
    const { oneTapButton, optionToCheck } = this.way.errand;
    const option = screen === 'choice' && optionToCheck ? root.getByLabel(optionToCheck) : undefined;
    if (await option?.count()) await option?.check();
    // If a banner about the payment has a button, press that one before all others.
    const goOn = root.locator('kelda-alert').getByRole('button', { name: 'CONTINUAR' });
    if (await goOn.count()) {
      note(text);
      return this.click(goOn);
    }
    if (oneTapButton) buttons.unshift(oneTapButton);
    else if (screen === 'choice') {
      const method = root.getByRole('button', { name: this.way.label });
      if (await method.count()) {
        note(text);
        return this.click(method);
      }
    }
    if (screen === 'qr') await this.payQrCode();
    // Let time pass, because the app asks for the payment's outcome only once within ten seconds.
    if (screen === 'progress') await this.page.clock.runFor(11_000);
    await this.fill(root);
    // Record the whole page: the customer can still read it behind an alert.
    note(await (screen === 'alert' ? this.page.locator('body') : root).innerText());
    for (const button of buttons) {
      const found = root.locator(`${button}:visible:not([disabled], [aria-disabled=true])`);
      if (await found.count()) return this.click(found.last());
    }
  }

  private click(button: Locator): Promise<void> {
    const { pressesTwice, during } = this.mishap;
    // Don't wait for the next page if the sandbox may hold it back.
    return button.click({ clickCount: pressesTwice ? 2 : 1, noWaitAfter: Boolean(during) });
  }

  /** Fills in all empty fields of the page. */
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
        const [, answer] = typedTexts.find(([pattern]) => pattern.test(asked)) ?? [];
        await field.fill(answer?.(this) ?? '');
      }
    }
  }

  /** Pays the QR code, as the customer would in their bank's app. */
  async payQrCode(): Promise<void> {
    const order = [...this.sandbox.state.orders.keys()].at(-1) ?? '';
    await this.page.request.post('/backend/processor/bank', { form: { order, choice: 'pay' }, maxRedirects: 0 });
  }

  private async payOutside(): Promise<void> {
    const pay = /^(Pagar|Autorizar el pago|Registrar)$/i;
    // If the customer has already paid on the bank's page, close it instead of paying again. The page may still be open,
    // because it can't always close itself after a reload.
    const [last, now] = this.presses.slice(-2);
    const hasPaid = this.page !== this.app && last?.screen === 'outside' && (now?.charged ?? 0) > last.charged;
    for (const frame of hasPaid ? [] : this.page.frames()) {
      const button = frame.getByRole('button', { name: pay }).or(frame.getByRole('link', { name: pay }));
      if (await button.count()) return this.click(button.first());
    }
    // The customer has paid, or finds no button to pay, and closes the page of the bank or card processor.
    await this.page.close();
  }
}
