import { readFile } from 'node:fs/promises';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { createAdaptorServer, type HttpBindings, type ServerType } from '@hono/node-server';
import type { CountryCode } from '@core/names/countries';
import type { Settings } from '@core/settings';
import type { Hono } from 'hono';
import { siteHeaders } from '../tools/site-headers';
import { accountLinkRoutes } from './account-links';
import { accountRoutes } from './accounts';
import { additionalPackageRoutes } from './additional-packages';
import { asyncOrderRoutes } from './async-orders';
import { auth0Routes, auth0Settings, deviceApp } from './auth0';
import { backEnds, type Routes } from './back-ends';
import { balancePurchaseRoutes } from './balance-purchases';
import { balanceTransferRoutes } from './balance-transfers';
import { bankPageRoutes } from './bank-page';
import { loanRoutes } from './loans';
import { renewalRoutes } from './renewals';
import { billingRoutes } from './billing';
import { cardKeyRoutes } from './card-keys';
import { cardProcessorRoutes } from './card-processor';
import { cardRoutes } from './cards';
import { subscriptionRoutes } from './subscriptions';
import { configurationRoutes } from './configuration';
import { networkMeasurementRoutes } from './network-measurement';
import { consumptionRoutes } from './consumption';
import { controlDoor } from './control';
import { documentAssociationRoutes } from './document-association';
import { doubleTopUpRoutes } from './double-top-ups';
import { enrollmentRoutes } from './enrollments';
import { Faults } from './faults';
import { favoriteRoutes } from './favorites';
import { headerEnrichmentRoutes } from './header-enrichment';
import { identityRoutes } from './identity';
import { identityVerificationRoutes, identityVerificationSettings } from './identity-verification';
import { invoiceHistoryRoutes } from './invoice-history';
import { linkCardRoutes, linkCardSettings } from './link-cards';
import { organizationRoutes } from './organizations';
import { offerRoutes } from './offers';
import { orderDetailsRoutes } from './order-details';
import { orderRoutes } from './orders';
import { pageRoutes } from './pages';
import { passwordRoutes } from './passwords';
import { paymentAccountRoutes } from './payment-accounts';
import { profileRoutes } from './profile';
import { qrRoutes } from './qr-codes';
import { remoteComponentRoutes, remoteComponentSettings } from './remote-components';
import { RequestLog } from './request-log';
import { severalBillsRoutes } from './several-bills';
import { signInLinkRoutes } from './sign-in-links';
import { signInRoutes } from './sign-in';
import { signUpRoutes } from './sign-up';
import { StaticFiles } from './static-files';
import { usageDetailsRoutes } from './usage-details';
import { walletRoutes } from './wallet';
import { World } from './world';

/** One file a subsystem. A new one is added here. */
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
  cardKeyRoutes,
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
  /** Else the one of the build's settings. */
  country?: CountryCode;
  /** The folder of the build. */
  dist?: string;
  /** The country signs in through Auth0. */
  auth0?: boolean;
  /** Serves the device build, which finds a simulated device in the browser. */
  device?: 'android' | 'ios';
}

export function createSandbox(options: SandboxOptions = {}): Sandbox {
  return new Sandbox(options);
}

/** The build and its back ends on one port. All state is in the instance, so that tests run side by side. */
export class Sandbox {
  readonly faults = new Faults();
  readonly requests = new RequestLog();
  private readonly dist: string;
  private readonly files: StaticFiles;
  private readonly control: Hono;
  private current: { world: World; routes: Hono } | undefined;
  private server: ServerType | undefined;

  constructor(private readonly options: SandboxOptions) {
    this.dist = options.dist ?? fileURLToPath(new URL('../dist', import.meta.url));
    this.files = new StaticFiles(this.dist);
    this.control = controlDoor(this);
  }

  /** Listens, on a free port by default, and gives the address. */
  async start(port = 0): Promise<string> {
    this.enter(await this.settings());
    const server = createAdaptorServer({ fetch: (request, env) => this.respond(request, env as HttpBindings) });
    this.server = server;
    await new Promise<void>((done, fail) => server.once('error', fail).listen(port, done));
    return `http://localhost:${(server.address() as AddressInfo).port}`;
  }

  async stop(): Promise<void> {
    const server = this.server;
    if (!server) return;
    this.server = undefined;
    await new Promise((done) => {
      server.close(done);
      if ('closeAllConnections' in server) server.closeAllConnections();
    });
  }

  /** Customers, their lines, and the switches of the back ends. */
  get state(): World {
    if (!this.current) throw new Error('The sandbox has not started');
    return this.current.world;
  }

  /** All customers and switches as at the start; faults and the list of requests are emptied. Sessions go on. */
  reset(): void {
    const { country, identityApiKey, tokens, cardKeys } = this.state;
    this.live(new World(country, identityApiKey, tokens, cardKeys));
    this.faults.clear();
    this.requests.clear();
  }

  /** Refuses every id token of now as expired; with `sessions`, their renewal too. */
  expireTokens({ sessions = false } = {}): void {
    this.state.tokens.expireAll();
    if (sessions) this.state.tokens.forgetSessions();
  }

  private async respond(request: Request, env: HttpBindings): Promise<Response> {
    const { pathname, origin } = new URL(request.url);
    if (pathname.startsWith('/sandbox/')) return this.control.fetch(request);
    return this.faults.meet(request, env, async () => {
      if (/^\/backend\/|^\/assets\/bancard\/.*\.js$/.test(pathname)) {
        const { current } = this;
        if (!current) return new Response(null, { status: 503 });
        return this.requests.record(request, (received) => current.routes.fetch(received));
      }
      const settings = await this.settings();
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
      this.enter(settings);
      return Response.json(served, { headers: { ...headers, 'cache-control': 'no-cache' } });
    });
  }

  /** The settings of the build, as a deployment for the country would have them. */
  private async settings(): Promise<Partial<Settings> & Pick<Settings, 'countryCode' | 'identityApiKey'>> {
    const text = await readFile(join(this.dist, 'settings.json'), 'utf8').catch(() => '{}');
    const settings = JSON.parse(text) as Partial<Settings>;
    const { country, device } = this.options;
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

  /** The settings may name another country than before: then its customers come in. */
  private enter({ countryCode, identityApiKey }: Pick<Settings, 'countryCode' | 'identityApiKey'>): void {
    const world = this.current?.world;
    if (world?.country === countryCode && world.identityApiKey === identityApiKey) return;
    this.live(new World(countryCode, identityApiKey, world?.tokens, world?.cardKeys));
  }

  private live(world: World): void {
    this.current = { world, routes: backEnds(world, subsystems) };
  }
}
