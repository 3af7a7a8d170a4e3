/*
 * Keeps the state of a simulated payment provider in memory and enforces its rules. A mailed code
 * is exchanged for an access token, the token leads to a customer, and a quote becomes an order
 * once identity, active orders and limits have been checked. Orders themselves live in the shared
 * ramp book; a customer holds just their codes. The hosted widget takes a second way in, with a
 * one-time token instead of an access token, but ends in the same checks. Refusals are thrown as
 * TransakRefusal, which the HTTP layer turns into the provider's error format.
 */
import { randomInt, randomUUID } from 'node:crypto';
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import type { Address } from 'viem';
import { RequestError } from '../../http';
import type { BackendRequest, Surroundings } from '../backend';
import { TRANSAK_API_KEY } from '../flags/areas/ramps';
import { BANK_TRANSFER, type BookedOrder, createRampBook, type RampPrice } from '../ramps';
import { readInput } from '../readInput';
import { findTranslatedAsset, readMethod } from './translate';

/**
 * In seconds, because sign-in reports it as the token's ttl. It is multiplied by 1000 where it is
 * compared with the clock.
 */
export const TOKEN_SECONDS = 30 * 86_400;
const CODE_MS = 10 * 60_000;
const QUOTE_MS = 5 * 60_000;
const DAY_MS = 86_400_000;
/** Purchase limits, by the period in days. */
const LIMITS: Readonly<Record<string, number>> = { 1: 1000, 30: 5000, 365: 20_000 };
/**
 * The one number that changeUser refuses, so that the "phone already registered" error can be
 * brought about on purpose.
 */
const TAKEN_PHONE = '+15550100';

/**
 * One mutable object for each e-mail address. The maps of customers, access tokens and one-time
 * tokens point at the same object, so a change to it is seen through all of them at once.
 */
export type TransakUser = {
  id: string;
  email: string;
  personal?: Record<string, string>;
  address?: Record<string, string>;
  hasSsn: boolean;
  hasShownPapers: boolean;
  /** Undefined until the identity check is decided. */
  isApproved?: boolean;
  /** The customer's order codes. */
  orders: string[];
};

type Quote = RampPrice & {
  quoteId: string;
  assetId: string;
  fiat: string;
  paymentMethod: string;
  createdAt: number;
};

/** An error in the provider's format: `{"error": {"code", "message"}}`. */
export class TransakRefusal extends Error {
  constructor(
    readonly status: number,
    message: string,
    readonly code?: number,
  ) {
    super(message);
  }
}

/** The native provider's data: customers, sign-ins and quotes. */
export function createTransakDesk(world: Surroundings) {
  const book = world.use(createRampBook);
  const users = new Map<string, TransakUser>();
  // Keyed by state token, so several codes for one address can be open at the same time.
  const codes = new Map<string, { email: string; otp: string; expiresAt: number }>();
  const tokens = new Map<string, { user: TransakUser; expiresAt: number }>();
  const quotes = new Map<string, Quote>();
  const otts = new Map<string, TransakUser>();

  // Creates the customer on first use. Signing in or deciding an identity check with a new address
  // therefore registers it. Addresses are compared exactly, including upper and lower case.
  const userOf = (email: string): TransakUser => {
    const known = users.get(email);
    if (known) return known;
    const user = { id: randomUUID(), email, hasSsn: false, hasShownPapers: false, orders: [] };
    users.set(email, user);
    return user;
  };

  const requireUser = (token: string | undefined): TransakUser => {
    // A missing token is looked up as an empty string, which is never issued, and so ends in the
    // same 401 as an unknown or expired one.
    const session = tokens.get(token ?? '');
    if (!session || world.now() > session.expiresAt) throw new TransakRefusal(401, 'Unauthorized');
    return session.user;
  };

  // Reads the orders from the book on each call, so their status is current. The result follows
  // the book's order, not that of the codes.
  const ordersOf = ({ orders }: TransakUser): BookedOrder[] => book.list().filter(({ code }) => orders.includes(code));
  const listActive = (user: TransakUser) =>
    ordersOf(user).filter(({ status }) => ['CREATED', 'PENDING'].includes(status));

  const describeIdentity = ({ isApproved, personal, address, hasSsn, hasShownPapers }: TransakUser) => {
    // The social security number is asked for only once the address says US, so a customer without
    // an address is first asked for the address alone.
    const missing = [
      ...(personal ? [] : ['PERSONAL_DETAILS']),
      ...(address ? [] : ['ADDRESS']),
      ...(address?.countryCode === 'US' && !hasSsn ? ['US_SSN'] : []),
    ];
    // A decision outranks everything else: a customer approved by command counts as approved even
    // with no details. Without a decision, missing details come first, then the papers, and only
    // with both does the check count as submitted.
    const status =
      isApproved !== undefined
        ? isApproved
          ? 'APPROVED'
          : 'REJECTED'
        : missing.length > 0
          ? 'NOT_SUBMITTED'
          : hasShownPapers
            ? 'SUBMITTED'
            : 'ADDITIONAL_FORMS_REQUIRED';
    // Papers are requested once the details are complete. In the submitted and decided states
    // nothing is left to fill in.
    const forms = status === 'ADDITIONAL_FORMS_REQUIRED' ? ['IDPROOF'] : status === 'NOT_SUBMITTED' ? missing : [];
    return {
      status,
      kycType: 'STANDARD',
      formsRequired: forms.map((type) => ({ type })),
      isAllowedToPlaceOrder: status === 'APPROVED',
    };
  };

  const remainingOf = (user: TransakUser) => {
    // Unfinished orders count towards the limits as well as completed ones. An order with any
    // other status frees its amount again.
    const bought = ordersOf(user).filter(({ status }) => ['CREATED', 'PENDING', 'COMPLETED'].includes(status));
    return Object.fromEntries(
      Object.entries(LIMITS).map(([days, limit]) => {
        // The periods slide with the clock and do not follow the calendar. A single purchase of
        // 800 an hour ago leaves 200 for 1 day, 4200 for 30 days and 19,200 for 365 days.
        const since = world.now() - Number(days) * DAY_MS;
        const spent = bought
          .filter(({ createdAt }) => createdAt >= since)
          .reduce((sum, one) => sum + one.fiatAmount, 0);
        return [days, Math.max(0, limit - spent)];
      }),
    );
  };

  const open = (user: TransakUser, quote: Quote, wallet: Address): BookedOrder => {
    // Both ways to order, the API and the widget, pass through here. The checks run before the
    // book is touched, so a refusal leaves no order behind.
    if (!describeIdentity(user).isAllowedToPlaceOrder) throw new TransakRefusal(403, 'Identity check required', 3001);
    if (listActive(user).length > 0) throw new TransakRefusal(409, 'You already have an active order', 4005);
    // The amount must fit into every period. With 200 left for the day, 250 is refused even if the
    // month has room, while exactly 200 passes.
    if (Object.values(remainingOf(user)).some((remaining) => quote.fiatAmount > remaining)) {
      throw new TransakRefusal(400, 'The amount is above your limit', 4007);
    }
    const order = book.open({
      direction: 'buy',
      provider: 'transak-native',
      assetId: quote.assetId,
      fiat: quote.fiat,
      paymentMethod: quote.paymentMethod,
      amount: quote.fiatAmount,
      wallet,
    });
    // Links the order to its customer. Without this the active-order check, the limits and
    // requireOrder would not see it.
    user.orders.push(order.code);
    return order;
  };

  // Prices a purchase and remembers the result under a new id, so that a later order uses the
  // quoted figures and not newer ones.
  const ask = (query: unknown): Quote => {
    const { fiatCurrency, cryptoCurrency, network, fiatAmount, paymentMethod } = readInput(AskSchema, query);
    const asset = findTranslatedAsset({ cryptoCurrency, network });
    if (!asset) throw new TransakRefusal(400, 'This is not on offer');
    const method = readMethod(paymentMethod);
    try {
      const price = book.price({
        direction: 'buy',
        provider: 'transak-native',
        assetId: asset.assetId,
        fiat: fiatCurrency,
        paymentMethod: method,
        amount: fiatAmount,
      });
      const { assetId } = asset;
      const quoteId = randomUUID();
      const quote = { ...price, quoteId, assetId, fiat: fiatCurrency, paymentMethod: method, createdAt: world.now() };
      quotes.set(quoteId, quote);
      return quote;
    } catch (error) {
      // The book refuses with the app's own error type. It is rewritten here so that API callers
      // get the provider's error format; other errors pass through.
      if (error instanceof RequestError) throw new TransakRefusal(error.status, error.message);
      throw error;
    }
  };

  const writeWidget = (user: TransakUser, parameters: Record<string, unknown>): string => {
    const ott = randomUUID();
    otts.set(ott, user);
    // The key and the one-time token are spread last, so parameters of the same name from the
    // caller cannot replace them.
    const query = Object.entries({ ...parameters, apiKey: TRANSAK_API_KEY, ott }).map(([name, value]) => [
      name,
      `${value}`,
    ]);
    return `${world.originOf('widget.transak')}/?${new URLSearchParams(query)}`;
  };

  return {
    requireKey(key: unknown): void {
      if (key !== TRANSAK_API_KEY) throw new TransakRefusal(401, 'Unknown API key', 1000);
    },

    sendCode(email: string): { stateToken: string; expiresIn: number } {
      const stateToken = randomUUID();
      // The upper bound of randomInt is exclusive, so the code has six digits, from 100000 to
      // 999999, and never a leading zero.
      const otp = String(randomInt(100_000, 1_000_000));
      codes.set(stateToken, { email, otp, expiresAt: world.now() + CODE_MS });
      if (world.isLively) console.log(`Transak mails the code ${otp} to ${email}`);
      return { stateToken, expiresIn: CODE_MS / 1000 };
    },
    /** The latest code sent to an e-mail address. */
    readCode: (email: string) => [...codes.values()].findLast((one) => one.email === email)?.otp ?? null,

    signIn({ email, otp, stateToken }: { email: string; otp: string; stateToken: string }) {
      const mailed = codes.get(stateToken);
      // The state token, the address and the code must belong together. All failures give the same
      // message, and a wrong guess leaves the code usable until it expires.
      if (!mailed || mailed.email !== email || mailed.otp !== otp || world.now() > mailed.expiresAt) {
        throw new TransakRefusal(400, 'The code is not valid', 1012);
      }
      // A code works once. It is removed before the access token is issued.
      codes.delete(stateToken);
      const accessToken = `transak-${randomUUID()}`;
      tokens.set(accessToken, { user: userOf(email), expiresAt: world.now() + TOKEN_SECONDS * 1000 });
      return { accessToken, ttl: TOKEN_SECONDS, created: new Date(world.now()).toISOString() };
    },
    signOut: (token: string) => tokens.delete(token),
    requireUser,
    findUser: (id: string) => [...users.values()].find((user) => user.id === id),

    describeIdentity,
    remainingOf,
    listActive,
    changeUser(user: TransakUser, { personalDetails, addressDetails }: UserPatch): void {
      // Checked before anything is stored, so a refused phone number leaves the address unchanged
      // too.
      if (personalDetails?.mobileNumber === TAKEN_PHONE) {
        throw new TransakRefusal(400, 'This phone number is already registered with o***r@example.com', 2020);
      }
      // Replaces the whole record and does not merge. Fields that the caller leaves out are lost.
      if (personalDetails) user.personal = personalDetails;
      if (addressDetails) user.address = addressDetails;
    },
    decideIdentity(email: string, isApproved: boolean): void {
      userOf(email).isApproved = isApproved;
    },

    quote: ask,
    order(user: TransakUser, { quoteId, walletAddress }: { quoteId: string; walletAddress: Address }): BookedOrder {
      const quote = quotes.get(quoteId);
      // An unknown quote and one older than five minutes get the same answer.
      if (!quote || world.now() > quote.createdAt + QUOTE_MS) throw new TransakRefusal(400, 'The quote has expired');
      return open(user, quote, walletAddress);
    },
    requireOrder(user: TransakUser, code: string): BookedOrder {
      // Searches the customer's own orders, so somebody else's order code gives the same 404 as
      // one that does not exist.
      const order = ordersOf(user).find((one) => one.code === code);
      if (!order) throw new TransakRefusal(404, 'There is no such order');
      return order;
    },
    async cancel(user: TransakUser, code: string): Promise<void> {
      // Uses "this", so cancel must be called as a method of the desk and not passed around as a
      // bare function.
      const order = this.requireOrder(user, code);
      // Cancelling is possible only before payment: the order must still be CREATED with no
      // transfer reported.
      if (order.status !== 'CREATED' || order.isTransferSent) throw new TransakRefusal(409, 'The order is paid');
      await book.cancel(code, 'Cancelled for a new order');
    },

    createOtt(user: TransakUser): string {
      const ott = randomUUID();
      otts.set(ott, user);
      return ott;
    },
    /** Makes the address of the payment widget. The product's API requests it. */
    writeWidgetUrl({ headers, body }: BackendRequest): string {
      const { widgetParams } = readInput(v.object({ widgetParams: v.record(v.string(), v.unknown()) }), body);
      return writeWidget(requireUser(String(headers['x-transak-access-token'])), widgetParams);
    },
    /** Pays on the widget's page. Returns the order and the return address. */
    async payInWidget(query: Record<string, string>): Promise<{ order: BookedOrder; returnTo: string }> {
      // The one-time token stands in for a sign-in, since the widget page has no access token.
      const user = otts.get(query.ott ?? '');
      if (query.apiKey !== TRANSAK_API_KEY || !user) throw new RequestError(403, 'The page has expired');
      // The widget's address names the coin cryptoCurrencyCode, while a quote expects
      // cryptoCurrency. A new quote is made here because the page carries no quote id.
      const quote = ask({ ...query, cryptoCurrency: query.cryptoCurrencyCode });
      const order = open(user, quote, readInput(AddressSchema, query.walletAddress));
      // Used up only after the order is open. If the quote or the order is refused, the same page
      // can be submitted again.
      otts.delete(query.ott ?? '');
      // The partner's id is attached before the payment, so the order can already be found under
      // it when paying changes its status.
      if (query.partnerOrderId) book.namePartnerOrder(query.partnerOrderId, order.code);
      await book.pay(order.code);
      // Without a redirect address the customer returns to the world's own page. Parameters
      // already in the address are kept, and orderId is set beside them.
      const returnTo = new URL(query.redirectURL ?? world.worldUrl);
      returnTo.searchParams.set('orderId', order.code);
      return { order, returnTo: returnTo.toString() };
    },

    // Only a bank transfer needs details to pay to; other methods get an empty list. The reference
    // is the first eight characters of the order code in capitals.
    bankDetailsOf: ({ code, fiat, paymentMethod }: BookedOrder) =>
      paymentMethod === BANK_TRANSFER
        ? [
            {
              fiatCurrency: fiat.toUpperCase(),
              paymentMethod: 'bank_transfer',
              fields: [
                { name: 'Beneficiary', id: 'recipientName', value: 'Local Provider Ltd' },
                { name: 'IBAN', id: 'iban', value: 'DE02120300000000202051' },
                { name: 'Reference', id: 'reference', value: code.slice(0, 8).toUpperCase() },
              ],
            },
          ]
        : [],
  };
}

/**
 * The amount arrives as query text. The pattern admits plain decimals such as "25.50", which
 * becomes 25.5, and rejects signs, exponents and an empty string before Number can turn them into
 * something unexpected.
 */
const AskSchema = v.object({
  fiatCurrency: v.string(),
  cryptoCurrency: v.string(),
  network: v.string(),
  fiatAmount: v.pipe(v.string(), v.regex(/^\d+(\.\d+)?$/), v.transform(Number)),
  paymentMethod: v.optional(v.string()),
});
export const UserPatchSchema = v.object({
  personalDetails: v.optional(v.record(v.string(), v.string())),
  addressDetails: v.optional(v.record(v.string(), v.string())),
});
type UserPatch = v.InferOutput<typeof UserPatchSchema>;
