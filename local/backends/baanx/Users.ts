/*
 * Describes cardholders and keeps them in memory, together with one-time codes and contact ids.
 * Lookups hand out the stored object itself, so callers update a user by changing its fields, with
 * no step to save it. A code is held under its receiver in lower case until it is accepted or a
 * newer one replaces it. The clock is passed in and decides when codes expire.
 */
import { randomInt, randomUUID } from 'node:crypto';
import type { cardNetworks } from '../../chain/cardPlaces';
import { BaanxRefusal } from './refusal';
import type { Region } from './Sessions';

export type NetworkName = keyof typeof cardNetworks | 'solana';

/**
 * Address, network and currency together tell wallets apart, so one address can occur more than
 * once. The lowest priority number is charged first.
 */
export type CardWallet = { id: number; address: string; network: NetworkName; currency: string; priority: number };

export type CardPurchase = {
  id: string;
  sign: 'DEBIT' | 'CREDIT';
  status: string;
  dateTime: string;
  amountInTransactionCurrency: string;
  transactionCurrency: string;
  merchantNameLocation: string;
  merchantType: string;
  mccCategory: string;
  transactionId: string;
  panLast4: string;
  declineReason?: string;
  /**
   * A purchase charged by Money has one entry when completed and none when declined, because a
   * single wallet pays the whole amount.
   */
  fundingSources: { txHash: string; address: string; network: string; amount: string; currency: string }[];
};

export type CardUser = {
  id: string;
  region: Region;
  email: string;
  password: string;
  /** Codes are sent here where there is a number. */
  phoneNumber?: string;
  phoneCountryCode?: string;
  needsCode: boolean;
  /** The next step of the application; undefined once it is complete. */
  phase?: 'PHONE_NUMBER' | 'VERIFICATION' | 'PERSONAL_INFORMATION' | 'PHYSICAL_ADDRESS' | 'CONSENT';
  verificationState: 'UNVERIFIED' | 'PENDING' | 'VERIFIED' | 'REJECTED';
  details: Record<string, string | undefined>;
  createdAt: string;
  isDisabled?: boolean;
  card?: {
    id: string;
    /**
     * Purchases are declined in any state but ACTIVE.
     */
    status: 'ACTIVE' | 'FROZEN' | 'BLOCKED';
    type: string;
    panLast4: string;
    pan: string;
    pin: string;
  };
  wallets: CardWallet[];
  /**
   * Newest first: Money.purchase inserts at the front.
   */
  purchases: CardPurchase[];
  /** In millionths of a dollar. */
  cashback: bigint;
  /**
   * In the same unit as the cashback, since Money.payOut checks and deducts both alike.
   */
  credit: bigint;
};

type Code = { code: string; expiresAt: number };

const CODE_LIFETIME_MS = 10 * 60_000;

/** The issuer's users, and the codes that it would send them. */
export class Users {
  readonly #users = new Map<string, CardUser>();
  readonly #codes = new Map<string, Code>();
  readonly #contacts = new Map<string, string>();

  constructor(readonly now: () => number) {}

  add(user: Pick<CardUser, 'region' | 'email' | 'password'> & Partial<CardUser>): CardUser {
    // The given fields are spread last and win over the defaults, the id included. Adding a user
    // under an id already in use replaces the earlier one in the map.
    const added: CardUser = {
      id: randomUUID(),
      needsCode: false,
      verificationState: 'UNVERIFIED',
      details: {},
      createdAt: new Date(this.now()).toISOString(),
      wallets: [],
      purchases: [],
      cashback: 0n,
      credit: 0n,
      ...user,
    };
    this.#users.set(added.id, added);
    return added;
  }

  /**
   * Ignores case and searches both regions when none is given. If several users match, the one
   * added first is returned.
   */
  find(email: string, region?: Region): CardUser | undefined {
    return [...this.#users.values()].find(
      (user) => user.email.toLowerCase() === email.toLowerCase() && (!region || user.region === region),
    );
  }

  require(id: string, message = 'Onboarding ID not found'): CardUser {
    const user = this.#users.get(id);
    if (!user) throw new BaanxRefusal(404, message);
    return user;
  }

  requireByEmail(email: string): CardUser {
    const user = this.find(email);
    if (!user) throw new BaanxRefusal(404, 'User not found');
    return user;
  }

  /** Makes a code for an e-mail address or a phone number. */
  sendCode(receiver: string): void {
    // The upper bound is exclusive, so codes run from 100000 to 999999 and never start with a
    // zero.
    const code = String(randomInt(100_000, 1_000_000));
    // A new code replaces the receiver's earlier one, which stops working at once.
    this.#codes.set(receiver.toLowerCase(), { code, expiresAt: this.now() + CODE_LIFETIME_MS });
  }

  readCode(receiver: string): string {
    // Reading neither uses up the code nor looks at its expiry; checkCode handles both.
    return this.#codes.get(receiver.toLowerCase())?.code ?? '';
  }

  readCodes(): [receiver: string, code: string][] {
    return [...this.#codes].map(([receiver, { code }]) => [receiver, code]);
  }

  /** Accepts a correct code once. */
  checkCode(receiver: string, code: unknown): void {
    const held = this.#codes.get(receiver.toLowerCase());
    // The comparison is strict, so the number 123456 does not match the text '123456'. A wrong
    // attempt leaves the code in place, and the receiver can try again until it expires.
    if (!held || held.code !== code || held.expiresAt < this.now()) {
      throw new BaanxRefusal(400, 'Invalid verification code', 'INVALID_CODE');
    }
    this.#codes.delete(receiver.toLowerCase());
  }

  /**
   * Gives out an id that stands for the address in later requests. Each call makes a new one, so
   * several ids can lead to the same address.
   */
  openContact(email: string): string {
    const id = randomUUID();
    this.#contacts.set(id, email);
    return id;
  }

  emailOfContact(id: string): string {
    const email = this.#contacts.get(id);
    if (!email) throw new BaanxRefusal(400, 'Invalid or expired contact verification ID');
    return email;
  }
}
