import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import { DiallingCode } from '../../src/app/core/names/countries';
import { splitPhoneNumber } from '../countries';
import type { AnswerFormName } from './answer-forms';
import { CardKeys } from './card-keys';
import { customersOf, newCustomer, type Customer } from './customers';
import type { Line } from './lines';
import { LinkTokens } from './link-tokens';
import { Messages } from './messages';
import type { Charge, Order } from './purchase-types';
import { unlinkedLine, startingLine } from './starting-lines';
import { Tokens } from './tokens';

/**
 * Ways in which the operator's wallet lets the customer confirm a payment: with a PIN, a one-time code, both or
 * nothing. "account" means that the line has no wallet account and can't pay.
 */
export const walletDemands = ['pin', 'code', 'both', 'nothing', 'account'] as const;
export type WalletDemand = (typeof walletDemands)[number];

/** State and settings of all simulated back ends, for one country. A reset of the sandbox creates a new `World`. */
export class World {
  readonly customers: Customer[];
  /** Home account that no user has linked yet. */
  readonly unlinkedHome: Line;
  /** Text of the maintenance message. Undefined if there is no maintenance. */
  maintenance: string | undefined;
  /** User whose line the mobile network recognises on this device. Undefined means that the device uses Wi-Fi. */
  mobileNetworkUser: string | undefined = 'ana';
  /**
   * Whether each tab of a template also contains two widgets that the app must skip: an unknown one, and one for
   * another app version.
   */
  strangeWidgets = false;
  /**
   * Whether answers contain wrong types, as those of some back ends do: digits as numbers, numbers as texts, lists as
   * records.
   */
  mixedTypes = false;
  /**
   * Name of the form in which answers about money are written, such as "amount as a list" (see `answerForms`).
   * Undefined for the sandbox's usual form.
   */
  answerForm: AnswerFormName | undefined;
  /** True if the app doesn't serve prepaid lines. Their template then only links to the operator's shop. */
  prepaidInShop = false;
  /** Whether a purchase from the balance needs a one-time code. */
  balanceCode = false;
  /** Kind of stored payment method with which orders can be paid at one tap. */
  oneClick: 'card' | 'card with code' | 'account' | undefined;
  /** Whether a new password needs a one-time code. */
  passwordCode = true;
  /** Way in which the operator's wallet lets the customer confirm a payment. */
  wallet: WalletDemand = 'pin';
  /** Whether new customers must confirm their e-mail address or phone number before they can sign in. */
  signUpCode = true;
  /** Ids of the customers who agreed to have their network measured. */
  readonly measuredUsers = new Set<string>();
  readonly messages = new Messages();
  readonly linkTokens: LinkTokens;
  /** All movements of money, oldest first. */
  readonly charges: Charge[] = [];
  /** Codes of printed top-up cards that were already used. */
  readonly usedCodes = new Set<unknown>();
  readonly orders = new Map<string, Order>();
  /**
   * Customers who are registering a card at the card processor, or paying an order there. The key is the id of the
   * process.
   */
  readonly cardProcesses = new Map<string, { customer: Customer; order?: Order }>();
  private readonly proofs = new Map<unknown, Customer>();

  constructor(
    readonly country: CountryCode,
    readonly identityApiKey: string,
    // Keep the tokens, and the keys that encrypt card data, when the sandbox is reset: signed-in browsers go on using
    // them.
    readonly tokens = new Tokens(),
    readonly cardKeys = new CardKeys(),
  ) {
    this.linkTokens = new LinkTokens(tokens);
    this.customers = customersOf(country);
    this.unlinkedHome = startingLine(country, 'home', '2001', false);
  }

  /** Finds the line of any customer by its number with the dialling prefix. */
  mobileLine(msisdn: string | undefined): Line | undefined {
    return this.customers.flatMap(({ lines }) => lines).find(({ account }) => msisdn && account.msisdn === msisdn);
  }

  /** Finds a line, even one that no user has linked yet. Undefined if no line can have this number. */
  line(msisdn: string): Line | undefined {
    const free = splitPhoneNumber(msisdn);
    return this.mobileLine(msisdn) ?? (free && unlinkedLine(free.country, free.number));
  }

  /** Returns the customer who has the line. If nobody has it, a new customer gets it. */
  ownerOf(msisdn: string): Customer {
    const isTheirs = ({ phone, lines }: Customer) =>
      phone === msisdn || lines.some(({ account }) => account.msisdn === msisdn);
    const known = this.customers.find(isTheirs);
    if (known) return known;
    const line = this.line(msisdn);
    const customer = newCustomer({ user: msisdn, phone: msisdn, lines: line ? [line] : [] });
    this.customers.push(customer);
    return customer;
  }

  /**
   * Returns a one-time proof that the mobile network recognised the device's line. The app signs the user in with it.
   * Undefined on Wi-Fi.
   */
  createLineProof(): string | undefined {
    const customer = this.mobileNetworkUser && this.customer(this.mobileNetworkUser);
    if (!customer) return undefined;
    const proof = randomUUID();
    this.proofs.set(proof, customer);
    return proof;
  }

  redeemLineProof(proof: unknown): Customer | undefined {
    const customer = this.proofs.get(proof);
    this.proofs.delete(proof);
    return customer;
  }

  /** Finds a customer by short name, e-mail address, or phone number with or without the dialling prefix. */
  customer(user: string): Customer | undefined {
    const wanted = user.toLowerCase();
    const phones = [wanted, DiallingCode[this.country] + wanted];
    return this.customers.find(
      ({ user, email, phone }) => [user, email].includes(wanted) || (phone && phones.includes(phone)),
    );
  }
}
