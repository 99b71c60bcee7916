import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import { DiallingCode } from '../../src/app/core/names/countries';
import { dialled } from '../countries';
import type { AnswerFormName } from './answer-forms';
import { CardKeys } from './card-keys';
import { customersOf, newCustomer, type Customer } from './customers';
import type { Line } from './lines';
import { LinkTokens } from './link-tokens';
import { Messages } from './messages';
import type { Charge, Order } from './purchase-types';
import { freeLine, startingLine } from './starting-lines';
import { Tokens } from './tokens';

/** What the wallet wants before it pays. "account": the line has none, so that it can't. */
export const walletDemands = ['pin', 'code', 'both', 'nothing', 'account'] as const;
export type WalletDemand = (typeof walletDemands)[number];

/** What the back ends know, and how they are told to behave. A reset makes it anew, for one country. */
export class World {
  readonly customers: Customer[];
  /** A home account that nobody has in the app yet. */
  readonly freeHome: Line;
  /** The text of the maintenance notice, while there is maintenance. */
  maintenance: string | undefined;
  /** The user whose line the mobile network reports for this device; none means Wi-Fi. */
  mobileNetworkUser: string | undefined = 'ana';
  /** Adds an unknown widget and one for another app version to every tab of every template. */
  strangeWidgets = false;
  /** Answers have numbers for texts of digits, and texts for numbers and for yes and no. */
  otherKinds = false;
  /** Another form for what answers say of money. */
  answerForm: AnswerFormName | undefined;
  /** The app serves no prepaid lines: their template has just the way to the shop. */
  prepaidElsewhere = false;
  /** A purchase from the balance needs a one-time code. */
  balanceCode = false;
  /** Orders can be paid at one tap, with what the customer has stored. */
  oneClick: 'card' | 'card with code' | 'account' | undefined;
  /** A new password needs a one-time code. */
  passwordCode = true;
  /** What the operator's wallet asks for. */
  wallet: WalletDemand = 'pin';
  /** New customers confirm their address before they get in. */
  signUpCode = true;
  /** The ids of the customers who agreed to have their network measured. */
  readonly measuredUsers = new Set<string>();
  readonly messages = new Messages();
  readonly linkTokens: LinkTokens;
  /** Every movement of money, in order. */
  readonly charges: Charge[] = [];
  /** Codes of printed top-up cards; each counts once. */
  readonly usedCodes = new Set<unknown>();
  readonly orders = new Map<string, Order>();
  /** Who registers a card at the card processor, or pays an order there. */
  readonly processes = new Map<string, { customer: Customer; order?: Order }>();
  private readonly proofs = new Map<unknown, Customer>();

  constructor(
    readonly country: CountryCode,
    readonly identityApiKey: string,
    // Both outlive a reset, so that a signed-in browser stays signed in.
    readonly tokens = new Tokens(),
    readonly cardKeys = new CardKeys(),
  ) {
    this.linkTokens = new LinkTokens(tokens);
    this.customers = customersOf(country);
    this.freeHome = startingLine(country, 'home', '2001', false);
  }

  /** Any customer's line, by its number with the dialling prefix. */
  mobileLine(msisdn: string | undefined): Line | undefined {
    return this.customers.flatMap(({ lines }) => lines).find(({ account }) => msisdn && account.msisdn === msisdn);
  }

  /** The same, or one that nobody has in the app yet. Other numbers are no lines. */
  line(msisdn: string): Line | undefined {
    const free = dialled(msisdn);
    return this.mobileLine(msisdn) ?? (free && freeLine(free.country, free.number));
  }

  /** Whose line it is: somebody new, when nobody has it yet. */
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

  /** By short name, by e-mail, or by phone number with or without the dialling prefix. */
  customer(user: string): Customer | undefined {
    const wanted = user.toLowerCase();
    const phones = [wanted, DiallingCode[this.country] + wanted];
    return this.customers.find(
      ({ user, email, phone }) => [user, email].includes(wanted) || (phone && phones.includes(phone)),
    );
  }
}
