import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import { CardKeys } from './card-keys';
import { customersOf, type Customer } from './customers';
import type { Line } from './lines';
import type { Order } from './orders';
import type { Charge } from './purchases';
import { Tokens } from './tokens';

/** What the back ends know, and how they are told to behave. A reset makes it anew, for one country. */
export class World {
  readonly customers: Customer[];
  /** The text of the maintenance notice, while there is maintenance. */
  maintenance: string | undefined;
  /** The user whose line the mobile network reports for this device; none means Wi-Fi. */
  mobileNetworkUser: string | undefined = 'ana';
  /** Adds an unknown widget and one for another app version to every tab of every template. */
  strangeWidgets = false;
  /** A purchase from the balance needs a one-time code. */
  balanceCode = false;
  /** Every movement of money, in order. */
  readonly charges: Charge[] = [];
  /** Codes of printed top-up cards; each counts once. */
  readonly usedCodes = new Set<unknown>();
  readonly orders = new Map<string, Order>();
  /** Who registers a card at the card processor. */
  readonly processes = new Map<string, Customer>();
  private readonly proofs = new Map<unknown, Customer>();

  constructor(
    readonly country: CountryCode,
    readonly identityApiKey: string,
    // Both outlive a reset, so that a signed-in browser stays signed in.
    readonly tokens = new Tokens(),
    readonly cardKeys = new CardKeys(),
  ) {
    this.customers = customersOf(country);
  }

  /** Any customer's line, by its number with the dialling prefix. */
  mobileLine(msisdn: string): Line | undefined {
    return this.customers.flatMap(({ lines }) => lines).find(({ account }) => account.msisdn === msisdn);
  }

  /** A proof, for one use, that the mobile network saw this device's line; none on Wi-Fi. */
  recognise(): string | undefined {
    const customer = this.mobileNetworkUser && this.customer(this.mobileNetworkUser);
    if (!customer) return undefined;
    const proof = randomUUID();
    this.proofs.set(proof, customer);
    return proof;
  }

  recognised(proof: unknown): Customer | undefined {
    const customer = this.proofs.get(proof);
    this.proofs.delete(proof);
    return customer;
  }

  /** By e-mail, by the part before its at sign, or by phone number with or without the dialling prefix. */
  customer(user: string): Customer | undefined {
    const wanted = user.toLowerCase();
    return this.customers.find(
      ({ email, phone }) =>
        email === wanted ||
        email.split('@')[0] === wanted ||
        phone === wanted ||
        (/^\d{7,}$/.test(wanted) && phone.endsWith(wanted)),
    );
  }
}
