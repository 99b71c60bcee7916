import { rmSync } from 'node:fs';
import type { BrowserContext, BrowserType, Page } from '@playwright/test';
import { collectProblems, signedInUrl, startAs } from '../app';

/**
 * Browser whose profile is on the disk. A test can end its process, as a phone ends an app that is out of sight:
 * everything that the browser hasn't written to the disk by then is lost.
 */
export class OwnBrowser {
  private context?: BrowserContext;

  constructor(
    private readonly type: BrowserType,
    private readonly profile: string,
    private readonly problems: string[],
  ) {}

  /** Opens the app for a customer whose session is already on the disk. */
  async startAs(user: string): Promise<Page> {
    const page = await this.start();
    await startAs(page, user, { remembered: true });
    await page.waitForURL(signedInUrl);
    // A browser that is closed in the ordinary way writes everything to the disk.
    await this.context?.close();
    return this.start();
  }

  /** Ends the browser's process, and starts the browser with the same profile. */
  async restart(): Promise<Page> {
    const { context } = this;
    const devTools = await context?.browser()?.newBrowserCDPSession();
    const { processInfo = [] } = (await devTools?.send('SystemInfo.getProcessInfo')) ?? {};
    const main = processInfo.find(({ type }) => type === 'browser');
    if (!context || !main) throw new Error('The process of the browser is unknown');
    const isClosed = context.waitForEvent('close');
    process.kill(main.id, 'SIGKILL');
    await isClosed;
    return this.start();
  }

  async remove(): Promise<void> {
    await this.context?.close();
    rmSync(this.profile, { recursive: true, force: true });
  }

  private async start(): Promise<Page> {
    const context = await this.type.launchPersistentContext(this.profile);
    collectProblems(context, this.problems);
    this.context = context;
    const [page] = context.pages();
    await page.clock.install();
    await page.goto('/');
    return page;
  }
}
