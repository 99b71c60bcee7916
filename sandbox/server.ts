/*
 * Runs one HTTP server that delivers the built app together with the simulated back ends it talks
 * to. A request goes to the control endpoints, to the routes of the current world, or to the
 * settings and files of the build. Everything but the control endpoints passes through the faults
 * first, and requests to the back ends are also logged. The world and its routes are created at
 * the start and replaced together on a reset or when the country or API key in the settings
 * changes, while sessions and card keys are handed on to the next world.
 */
import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createAdaptorServer, type HttpBindings, type ServerType } from '@hono/node-server';
import type { CountryCode } from '@core/names/countries';
import type { Settings } from '@core/settings';
import type { Hono } from 'hono';
import { siteHeaders } from '../tools/site-headers';
import { accountLinkRoutes } from './accounts/account-links';
import { accountRoutes } from './accounts/accounts';
import { organizationRoutes } from './accounts/organizations';
import { createBackEnds, type Routes } from './back-ends/back-ends';
import { asyncOrderRoutes } from './banks/async-orders';
import { bankPageRoutes } from './banks/bank-page';
import { paymentAccountRoutes } from './banks/payment-accounts';
import { qrRoutes } from './banks/qr-codes';
import { walletRoutes } from './banks/wallet';
import { billingRoutes } from './billing/billing';
import { enrollmentRoutes } from './billing/enrollments';
import { invoiceHistoryRoutes } from './billing/invoice-history';
import { configurationRoutes } from './content/configuration';
import { documentAssociationRoutes } from './content/document-association';
import { linkCardRoutes, linkCardSettings } from './content/link-cards';
import { pageRoutes } from './content/pages';
import { remoteComponentRoutes, remoteComponentSettings } from './content/remote-components';
import { controlRoutes } from './control';
import { consumptionRoutes } from './dashboard/consumption';
import { networkMeasurementRoutes } from './dashboard/network-measurement';
import { usageDetailsRoutes } from './dashboard/usage-details';
import { Faults } from './http/faults';
import { StaticFiles } from './http/static-files';
import { additionalPackageRoutes } from './offers/additional-packages';
import { doubleTopUpRoutes } from './offers/double-top-ups';
import { favoriteRoutes } from './offers/favorites';
import { offerRoutes } from './offers/offers';
import { renewalRoutes } from './offers/renewals';
import { balancePurchaseRoutes } from './payments/balance-purchases';
import { balanceTransferRoutes } from './payments/balance-transfers';
import { cardProcessorRoutes } from './payments/card-processor';
import { cardRoutes } from './payments/cards';
import { loanRoutes } from './payments/loans';
import { orderDetailsRoutes } from './payments/order-details';
import { orderRoutes } from './payments/orders';
import { severalBillsRoutes } from './payments/several-bills';
import { subscriptionRoutes } from './payments/subscriptions';
import { identityVerificationRoutes, identityVerificationSettings } from './profile/identity-verification';
import { profileRoutes } from './profile/profile';
import { RequestLog } from './request-log';
import { auth0Routes, auth0Settings, deviceApp } from './sign-in/auth0';
import { headerEnrichmentRoutes } from './sign-in/header-enrichment';
import { identityRoutes } from './sign-in/identity';
import { passwordRoutes } from './sign-in/passwords';
import { signInRoutes } from './sign-in/sign-in';
import { signInLinkRoutes } from './sign-in/sign-in-links';
import { signUpRoutes } from './sign-in/sign-up';
import { World } from './world/world';

/** Functions that declare the endpoints of each subsystem. A new subsystem is added here. */
const subsystems: readonly Routes[] = [
  configurationRoutes,
  networkMeasurementRoutes,
  signInRoutes,
  signUpRoutes,
  signInLinkRoutes,
  passwordRoutes,
  identityRoutes,
  identityVerificationRoutes,
  profileRoutes,
  auth0Routes,
  headerEnrichmentRoutes,
  accountRoutes,
  organizationRoutes,
  accountLinkRoutes,
  consumptionRoutes,
  usageDetailsRoutes,
  cardRoutes,
  cardProcessorRoutes,
  subscriptionRoutes,
  offerRoutes,
  doubleTopUpRoutes,
  favoriteRoutes,
  additionalPackageRoutes,
  orderDetailsRoutes,
  orderRoutes,
  asyncOrderRoutes,
  enrollmentRoutes,
  bankPageRoutes,
  balancePurchaseRoutes,
  balanceTransferRoutes,
  loanRoutes,
  renewalRoutes,
  billingRoutes,
  invoiceHistoryRoutes,
  severalBillsRoutes,
  paymentAccountRoutes,
  walletRoutes,
  qrRoutes,
  pageRoutes,
  remoteComponentRoutes,
  documentAssociationRoutes,
  linkCardRoutes,
];

export interface SandboxOptions {
  /** Country of the app. By default the one in the build's settings. */
  country?: CountryCode;
  /** Folder that contains the build. */
  dist?: string;
  /** Whether the country signs in through Auth0. */
  auth0?: boolean;
  /** Serves the device build, which runs on a simulated device in the browser. */
  device?: 'android' | 'ios';
}

export function createSandbox(options: SandboxOptions = {}): Sandbox {
  return new Sandbox(options);
}

/** Server for the build and its back ends. All state is in the instance, so that tests can run in parallel. */
export class Sandbox {
  /**
   * Faults and the request log live outside the world, so they survive a change of country. Only
   * `reset` clears them along with the data.
   */
  readonly faults = new Faults();
  readonly requests = new RequestLog();
  private readonly dist: string;
  private readonly files: StaticFiles;
  private readonly control: Hono;
  /**
   * The routes are bound to the world they were created with, so the two are replaced only as a
   * pair. Undefined until the first start.
   */
  private current: { world: World; routes: Hono } | undefined;
  private server: ServerType | undefined;

  constructor(private readonly options: SandboxOptions) {
    // The default folder is found relative to this module, so it doesn't depend on the folder in
    // which the process was started.
    this.dist = options.dist ?? fileURLToPath(new URL('../dist', import.meta.url));
    this.files = new StaticFiles(this.dist);
    this.control = controlRoutes(this);
  }

  /** Starts the server, by default on a free port, and returns its address. */
  async start(port = 0): Promise<string> {
    // The world must exist before the server listens, so that the first request finds its back
    // ends and `state` can be read as soon as `start` returns.
    this.ensureWorld(await this.settings());
    const server = createAdaptorServer({ fetch: (request, env) => this.respond(request, env as HttpBindings) });
    this.server = server;
    // The promise settles on whichever comes first, so a port that is already in use makes `start`
    // fail instead of wait forever.
    await new Promise<void>((done, fail) => server.once('error', fail).listen(port, done));
    // The port is read back from the server because 0 lets the operating system choose one.
    return `http://localhost:${(server.address() as AddressInfo).port}`;
  }

  async stop(): Promise<void> {
    const server = this.server;
    if (!server) return;
    // Cleared before the wait, so that a second call returns at once instead of closing the same
    // server again.
    this.server = undefined;
    await new Promise((done) => {
      server.close(done);
      // `close` only stops new connections and waits for the open ones. Ending those here keeps a
      // browser's idle connection from delaying the stop. The check is needed because not every
      // type of server has this method.
      if ('closeAllConnections' in server) server.closeAllConnections();
    });
  }

  /** Data of the simulated back ends, and the switches by which tests change their behaviour. */
  get state(): World {
    // Returns the world of this moment. After a reset or a change of country, a reference kept
    // from before points to data that the endpoints no longer use.
    if (!this.current) throw new Error('The sandbox has not started');
    return this.current.world;
  }

  /** Resets the simulated back ends: their data, behaviour switches, faults and request log. Sessions stay open. */
  reset(): void {
    // The new world takes over the tokens and the card keys, so the app stays signed in, and a
    // public key that it fetched earlier still fits.
    const { country, identityApiKey, tokens, cardKeys } = this.state;
    this.useWorld(new World(country, identityApiKey, tokens, cardKeys));
    this.faults.clear();
    this.requests.clear();
  }

  /** Expires all tokens that were issued so far. With `sessions` they can't be renewed either. */
  expireTokens({ sessions = false } = {}): void {
    this.state.tokens.expireAll();
    if (sessions) this.state.tokens.forgetSessions();
  }

  private async respond(request: Request, env: HttpBindings): Promise<Response> {
    const { pathname, origin } = new URL(request.url);
    // Handled before the faults, so that a fault for all addresses can't block the request that
    // would remove it. These requests don't appear in the log either.
    if (pathname.startsWith('/sandbox/')) return this.control.fetch(request);
    return this.faults.applyTo(request, env, async () => {
      // Scripts below `/assets/bancard/` come from the simulated back ends, not from the build.
      // For example, `/assets/bancard/a/b.js` goes to the routes, but `/assets/bancard/logo.png`
      // is looked up among the files.
      if (/^\/backend\/|^\/assets\/bancard\/.*\.js$/.test(pathname)) {
        // Keeps hold of one world for the whole request. `record` waits for the body before it
        // calls back, and a reset in that time must not move the request to other routes.
        const { current } = this;
        if (!current) return new Response(null, { status: 503 });
        return this.requests.record(request, (received) => current.routes.fetch(received));
      }
      // Read anew for each request, so that a rebuilt app or edited settings take effect without a
      // restart.
      const settings = await this.settings();
      // Later entries win over the build's own settings. The addresses are built from the origin
      // of the request, so they lead back to this server on whatever port it runs.
      const served: Partial<Settings> = {
        ...settings,
        sendIdempotencyKeys: 'true',
        ...remoteComponentSettings(origin),
        ...linkCardSettings(origin),
        ...identityVerificationSettings(origin),
        ...(this.options.auth0 && auth0Settings(origin)),
      };
      const headers = siteHeaders(served);
      if (pathname !== '/settings.json') return this.files.respond(request, headers);
      // The world changes only when the app fetches its settings, so the back ends switch country
      // at the moment the app learns of it. Requests for other files leave the world alone.
      this.ensureWorld(settings);
      return Response.json(served, { headers: { ...headers, 'cache-control': 'no-cache' } });
    });
  }

  /** Returns the build's settings, adapted to the options of the sandbox. */
  private async settings(): Promise<Partial<Settings> & Pick<Settings, 'countryCode' | 'identityApiKey'>> {
    // A missing file counts as empty settings, so the sandbox also starts without a build. Invalid
    // JSON still fails.
    const text = await readFile(join(this.dist, 'settings.json'), 'utf8').catch(() => '{}');
    const settings = JSON.parse(text) as Partial<Settings>;
    const { country, device } = this.options;
    // The country comes from the options, then from the file, and is otherwise PA. The options for
    // a device replace what the build says about its platform.
    return {
      ...settings,
      ...(device && {
        isBrowserBuild: 'false',
        platformBuild: device,
        enableSocialLogin: 'true',
        PACKAGE_ID: deviceApp,
      }),
      countryCode: country ?? settings.countryCode ?? 'PA',
      identityApiKey: settings.identityApiKey || 'sandbox-key',
    };
  }

  /** Creates the simulated back ends for the country in the settings, unless they already exist. */
  private ensureWorld({ countryCode, identityApiKey }: Pick<Settings, 'countryCode' | 'identityApiKey'>): void {
    const world = this.current?.world;
    // Keeps the customers and all changes to them as long as the country and the key are the same,
    // however often the settings are fetched.
    if (world?.country === countryCode && world.identityApiKey === identityApiKey) return;
    this.useWorld(new World(countryCode, identityApiKey, world?.tokens, world?.cardKeys));
  }

  private useWorld(world: World): void {
    // Declares all endpoints again for the new world. What a subsystem keeps in its own function,
    // such as the unused codes in `auth0Routes`, is lost with the old routes.
    this.current = { world, routes: createBackEnds(world, subsystems) };
  }
}
