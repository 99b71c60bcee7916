import type { Page } from '@playwright/test';
import { offers } from '../../sandbox/catalogue';
import { price } from '../../sandbox/countries';
import type { Line } from '../../sandbox/lines';
import type { Purchase } from '../../sandbox/purchases';
import type { World } from '../../sandbox/world';
import { choosePackage, inView, openTab, openTopUps } from '../purchases';

/** Something that a customer wants, and how they get to the first step of paying for it. */
export interface Errand {
  user: string;
  /** As the back ends see it, which offer methods by it. Nothing where the country has no such thing. */
  purchase: (world: World) => Purchase | undefined;
  begin: (page: Page, world: World) => Promise<unknown>;
}

const ownLine = (world: World, user: string): Line => {
  const line = world.customer(user)?.lines[0];
  if (!line) throw new Error(`${user} has no line`);
  return line;
};

const packageOf =
  (id: string, user: string, receiver = user) =>
  (world: World): Purchase | undefined => {
    const offer = offers.find((known) => known.id === id);
    const customer = world.customer(user);
    if (!offer || !customer) return undefined;
    const [line, target] = [user, receiver].map((name) => ownLine(world, name));
    return { kind: 'packets', customer, line, receiver: target, amount: price(world.country, offer.dollars), offer };
  };

const topUpOf =
  (user: string, receiver = user) =>
  (world: World): Purchase | undefined => {
    const customer = world.customer(user);
    const [line, target] = [user, receiver].map((name) => ownLine(world, name));
    return customer && { kind: 'topups', customer, line, receiver: target, amount: price(world.country, 2) };
  };

const billOf =
  (user: string) =>
  (world: World): Purchase | undefined => {
    const customer = world.customer(user);
    const line = ownLine(world, user);
    return customer && { kind: 'invoices', customer, line, receiver: line, amount: line.bill?.total ?? 0 };
  };

async function nameOther(page: Page, world: World): Promise<void> {
  await inView(page, '#phoneNo').fill(ownLine(world, 'carla').account.displayId ?? '');
  await inView(page, '#thirdPartyContinueBtn').click();
}

const smallPackage = (page: Page) => choosePackage(page, 'Internet 1 GB');

async function payBill(page: Page): Promise<void> {
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
}

async function chooseAmount(page: Page): Promise<void> {
  await inView(page, '#radioItemValue0').check();
  await inView(page, '#moveTopayment').click();
}

export const errands: Readonly<Record<string, Errand>> = {
  'a package': { user: 'ana', purchase: packageOf('1001', 'ana'), begin: smallPackage },
  'a package on a plan': { user: 'bruno', purchase: packageOf('1001', 'bruno'), begin: smallPackage },
  'a package on a hybrid line': { user: 'carla', purchase: packageOf('1001', 'carla'), begin: smallPackage },
  'a free package': {
    user: 'ana',
    purchase: packageOf('1006', 'ana'),
    begin: (page) => choosePackage(page, 'Regalo 500 MB'),
  },
  'a package for another line': {
    user: 'ana',
    purchase: packageOf('1001', 'ana', 'carla'),
    begin: async (page, world) => {
      await openTab(page, 'Consumos');
      await inView(page, '#thirdPartyStartBtn').click();
      await nameOther(page, world);
      await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
    },
  },
  'a top-up': {
    user: 'ana',
    purchase: topUpOf('ana'),
    begin: async (page) => {
      await openTopUps(page);
      await chooseAmount(page);
    },
  },
  'a top-up for another line': {
    user: 'ana',
    purchase: topUpOf('ana', 'carla'),
    begin: async (page, world) => {
      await openTopUps(page);
      await inView(page, '#thirdPartyRecharge').click();
      await nameOther(page, world);
      await chooseAmount(page);
    },
  },
  'a bill': { user: 'bruno', purchase: billOf('bruno'), begin: payBill },
  'a home bill': { user: 'diego', purchase: billOf('diego'), begin: payBill },
};
