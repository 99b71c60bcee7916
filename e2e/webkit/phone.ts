import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { writeFile } from 'node:fs/promises';
import { createServer } from 'node:net';
import type { Readable } from 'node:stream';
import { Builder, type WebDriver, type WebElement, error } from 'selenium-webdriver';
import { expect, test as base } from '../app';

/** Milliseconds until an element must appear. WebKit draws without a graphics card, which is slow on a busy machine. */
const PATIENCE = 60_000;

/** Makes the app treat the browser as an iPhone's. */
const USER_AGENT =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/18.5 Mobile/15E148 Safari/604.1';

/** WebKit, the browser engine of iPhones, in a window of a phone's size. */
export class Phone {
  constructor(
    readonly driver: WebDriver,
    private readonly address: string,
  ) {}

  open(path: string): Promise<void> {
    return this.driver.get(this.address + path);
  }

  /** Taps an element: a CSS selector, or the first words of a button, link or label. */
  async tap(target: string): Promise<void> {
    await this.act(target, (element) => element.click());
  }

  async type(selector: string, text: string): Promise<void> {
    await this.act(selector, async (field) => {
      await field.clear();
      await field.sendKeys(text);
    });
  }

  /** Waits until the address of the open page matches. */
  async isAt(address: RegExp): Promise<void> {
    await this.waitFor(`The address ${address}`, async () => address.test(await this.driver.getCurrentUrl()));
  }

  /** Waits until the page shows a text. */
  async sees(text: string): Promise<void> {
    const isShown = (text: string) => document.body.innerText.includes(text);
    await this.waitFor(`The text "${text}"`, () => this.driver.executeScript<boolean>(isShown, text));
  }

  /** Waits until another window is open, and continues there. */
  async goToNewWindow(): Promise<void> {
    const own = await this.driver.getWindowHandle();
    await this.waitFor('A new window', async () => {
      const other = (await this.driver.getAllWindowHandles()).find((handle) => handle !== own);
      if (other) await this.driver.switchTo().window(other);
      return other !== undefined;
    });
  }

  private async act(target: string, work: (element: WebElement) => Promise<void>): Promise<void> {
    await this.waitFor(`The element "${target}"`, async () => {
      const element = await this.driver.executeScript<WebElement | null>(findShown, target);
      if (element) await work(element);
      return element !== null;
    });
  }

  private async waitFor(what: string, isDone: () => Promise<boolean>): Promise<void> {
    const attempt = async () => {
      try {
        return await isDone();
      } catch (failure) {
        if (passing.some((kind) => failure instanceof kind)) return false;
        throw failure;
      }
    };
    await this.driver.wait(attempt, PATIENCE, `${what} is missing`, 100);
  }
}

/**
 * Runs in the page. Finds the newest visible element, because pages that the user has left stay in the document for a
 * while. A single script does this, because the driver's own questions about elements keep a slow page busy.
 */
function findShown(target: string): Element | undefined {
  // Nobody can type while the loading overlay covers the page, but the driver does.
  if (document.querySelector('ion-loading')) return undefined;
  const isSelector = /^[#.[]/.test(target);
  return [...document.querySelectorAll(isSelector ? target : 'button, a, label, ion-button')]
    .filter((element) => isSelector || element.textContent.replace(/\s+/g, ' ').trim().startsWith(target))
    .filter((element) => (element.closest('select') ?? element).checkVisibility())
    .pop();
}

/** Errors that pass by themselves: the element is covered or hidden, or the page is replacing it. */
const passing = [
  error.ElementClickInterceptedError,
  error.ElementNotInteractableError,
  error.NoSuchElementError,
  error.StaleElementReferenceError,
];

export const test = base.extend<{ phone: Phone }, { driverAddress: string }>({
  // The other tests use this fixture to watch Chromium, which doesn't run here.
  problems: ({}, use) => use([]),

  driverAddress: [
    async ({}, use) => {
      const screen = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1024x1024x24', '-nolisten', 'tcp'], {
        stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
      });
      const [display] = await once(screen.stdio[3] as Readable, 'data');
      const port = await freePort();
      const address = `http://127.0.0.1:${port}`;
      const driver = spawn('WebKitWebDriver', [`--port=${port}`], {
        env: { ...process.env, DISPLAY: `:${String(display).trim()}` },
        stdio: 'ignore',
      });
      await expect(async () => void (await fetch(`${address}/status`))).toPass({ timeout: PATIENCE });
      await use(address);
      driver.kill();
      screen.kill();
    },
    { scope: 'worker' },
  ],

  phone: async ({ driverAddress, running }, use, info) => {
    const driver = await new Builder()
      .usingServer(driverAddress)
      .withCapabilities({
        browserName: 'MiniBrowser',
        // The browser's toolbar would make the window wider than a phone. The full screen has none.
        'webkitgtk:browserOptions': { args: ['--automation', '--full-screen', `--user-agent=${USER_AGENT}`] },
      })
      .build();
    await driver.manage().window().setRect({ x: 0, y: 0, width: 390, height: 844 });
    await use(new Phone(driver, running.address));
    if (info.status !== info.expectedStatus) {
      await writeFile(info.outputPath('screenshot.png'), await driver.takeScreenshot(), 'base64');
    }
    await driver.quit();
  },
});

async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as { port: number };
  server.close();
  return port;
}
