/*
 * Wires the record books to their shared payments and signatures, and maps each endpoint to a
 * method of one of them. Requests run inside one mutex, as do the timer and the manual controls
 * that step, expire or refund a record. A request usually changes or looks up a record and then
 * passes it to settle, which may drive it forward before describing it. In a lively world a timer
 * does the driving instead, one step for each record per tick.
 */
import { Mutex } from '@nembra/controller-host';
import type { Hex } from 'viem';
import type { Surroundings } from '../../backend';
import type { Call, Endpoints } from '../calls';
import { createEarning } from '../earning/createEarning';
import type { ReferralTree } from '../ReferralTree';
import { Refusal } from '../refusal';
import { Claims } from './Claims';
import { Orders } from './Orders';
import { Payments } from './Payments';
import { Positions } from './Positions';
import { Purchases } from './Purchases';
import { Redemptions } from './Redemptions';
import { Signatures } from './Signatures';

const STEP_MS = 4000;

/**
 * step returns true when it has moved the entry and false when there is nothing to do for now. It
 * must reach false at some point, or settle would loop without end.
 */
type Books<Entry> = { step(entry: Entry): Promise<boolean>; describe(entry: Entry): object };
/**
 * With never as the entry type, books of different records fit into one list. The price is that
 * callers must cast the entry they pass in, and must take it from the same books.
 */
type AnyBooks = Books<never> & { all: { id: string }[]; find(id: string): { id: string } | undefined };

/** The programme: orders, positions, points, redemptions, purchases and their payments. */
export function createProgramme(world: Surroundings, tree: ReferralTree, walletOf: (call: Call) => Hex) {
  const { now } = world;
  const payments = new Payments(world);
  // One instance serves all books: a nonce issued by the signing endpoint has to be found again
  // when positions, claims or redemptions check it.
  const signatures = new Signatures(now);
  const positions = new Positions(now, payments, signatures);
  const orders = new Orders(now, payments, positions);
  const claims = new Claims(now, payments, signatures);
  const redemptions = new Redemptions(now, payments, signatures);
  const purchases = new Purchases(now, payments);
  const earning = createEarning(world, { tree, orders, positions, payments });
  const { privateClaims } = earning;
  const allBooks: AnyBooks[] = [orders, positions, claims, redemptions, purchases, privateClaims];
  // Process records one at a time: in parallel, one could be paid out twice.
  const turn = new Mutex();

  const isBooking = () => world.scenarioOf('vorn') !== 'slow-booking';
  /** Processes a record: completely for tests, step by step for people. */
  async function settle<Entry>(books: Books<Entry>, entry: Entry): Promise<object> {
    // Takes no turn of its own, as the endpoints already hold it. A redemption with a confirmed
    // deposit runs from WaitingVorn through VornConfirmed and VornCustodied to PayoutConfirmed in
    // one call, where step returns false. In "slow-booking" or a lively world the record is only
    // described.
    if (isBooking() && !world.isLively) while (await books.step(entry));
    return books.describe(entry);
  }
  if (world.isLively) {
    world.every(STEP_MS, () =>
      turn.run(async () => {
        if (!isBooking()) return;
        for (const books of allBooks) for (const entry of books.all) await books.step(entry as never);
        // Runs after the steps, so a redemption paid out in this tick is completed in the same
        // tick.
        for (const redemption of redemptions.all) redemptions.complete(redemption);
      }),
    );
  }

  type Answer = (wallet: Hex, call: Call & { id?: string }) => unknown;
  const signedIn =
    (answer: Answer) =>
    (call: Call): Promise<unknown> => {
      // Resolved before queueing, so a call that walletOf rejects never waits for the turn.
      const wallet = walletOf(call);
      // The async wrapper turns an error thrown by a synchronous answer into a rejected promise.
      // The id is the first value from the path, and undefined for endpoints without one.
      return turn.run(async () => answer(wallet, { ...call, id: call.values[0] }));
    };
  const endpoints: Record<string, Answer> = {
    'GET /points': (wallet) => claims.pointsOf(wallet),
    'GET /positions': (wallet) => positions.list(wallet),
    'POST /orders/quote': (wallet, { body }) => orders.quote(wallet, body, world.scenarioOf('vorn') === 'usdt-only'),
    'POST /orders/quotes/:id/cancel': (wallet, { id }) => orders.cancelQuote(wallet, id),
    'POST /orders': (wallet, { body }) => orders.create(wallet, body),
    'GET /orders/:id': (wallet, { id }) => settle(orders, orders.get(wallet, id)),
    'POST /orders/:id/cancel': (wallet, { id }) => settle(orders, orders.cancel(wallet, id)),
    'POST /orders/:id/payment-tx': async (wallet, { id, body }) =>
      settle(orders, await orders.attach(wallet, id, body)),
    'GET /signing/nonce': (wallet, { query: { purpose } }) => {
      // The purpose in the query selects the typed-data type. The nonce is bound to that type, so
      // one issued for a release cannot sign a redemption.
      if (purpose === 'POSITION_RELEASE') return { purpose, ...signatures.issue(wallet, 'PositionRelease') };
      if (purpose === 'REDEMPTION') return { purpose, ...signatures.issue(wallet, 'Redemption') };
      throw new Refusal(400, 'UNKNOWN_PURPOSE');
    },
    'POST /positions/:id/release': async (wallet, { id, body }) => ({
      release: await settle(positions, await positions.release(wallet, id, body)),
    }),
    'GET /position-releases/:id': (wallet, { id }) => settle(positions, positions.get(wallet, id)),
    'POST /claims/quote': (wallet, { body }) => claims.quote(wallet, body),
    'POST /claims': async (wallet, { body }) => settle(claims, await claims.create(wallet, body)),
    'GET /claims/:id': (wallet, { id }) => settle(claims, claims.get(wallet, id)),
    'POST /redemptions/quote': (wallet, { body }) => redemptions.quote(wallet, body),
    'POST /redemptions': async (wallet, { body }) => settle(redemptions, await redemptions.create(wallet, body)),
    'GET /redemptions/:id': (wallet, { id }) => settle(redemptions, redemptions.get(wallet, id)),
    'POST /redemptions/:id/prepare': (wallet, { id }) => redemptions.describe(redemptions.prepare(wallet, id)),
    'POST /redemptions/:id/deposit-tx': async (wallet, { id, body }) =>
      settle(redemptions, await redemptions.attach(wallet, id, body)),
    'POST /wallet-purchases': async (wallet, { body }) => settle(purchases, await purchases.create(wallet, body)),
    'GET /wallet-purchases/:id': (wallet, { id }) => settle(purchases, purchases.get(wallet, id)),
    'POST /wallet-purchases/:id/cancel': (wallet, { id }) => settle(purchases, purchases.cancel(wallet, id)),
    'POST /wallet-purchases/:id/payment-tx': async (wallet, { id, body }) =>
      settle(purchases, await purchases.attach(wallet, id, body)),
    ...earning.endpoints,
    'POST /me/points/claims/quote': async (wallet, { body }) =>
      settle(privateClaims, await privateClaims.quote(wallet, body)),
    'GET /me/points/claims/:id': (wallet, { id }) => settle(privateClaims, privateClaims.get(wallet, id)),
    'POST /me/points/claims/:id/signature': async (wallet, { id, body }) =>
      settle(privateClaims, await privateClaims.sign(wallet, id, body)),
    'POST /me/points/claims/:id/fee': async (wallet, { id, body }) =>
      settle(privateClaims, await privateClaims.attachFee(wallet, id, body)),
    'POST /me/points/claims/:id/cancel': (wallet, { id }) => privateClaims.describe(privateClaims.cancel(wallet, id)),
  };

  const require = <Entry>(found: Entry | undefined): Entry => {
    if (!found) throw new Refusal(404, 'NOT_FOUND');
    return found;
  };
  // Takes the first books that know the id, so ids must be unique across all of them.
  const booksOf = (id: string) => require(allBooks.find((books) => books.find(id)));

  return {
    endpoints: Object.fromEntries(
      Object.entries(endpoints).map(([call, answer]) => [call, signedIn(answer)]),
    ) as Endpoints,
    // Answers without waiting for the turn, unlike the endpoints above.
    listOrders: (call: Call) => orders.list(walletOf(call), call.query),

    earning,
    settleDay: () => turn.run(() => earning.settleDay()),
    recordPast: orders.recordPast.bind(orders),

    credit: (wallet: Hex, points: bigint) => claims.credit(wallet, points),
    /** Takes one step, also in the scenario "slow-booking". */
    moveOn: (id: string) =>
      turn.run(async () => {
        const books = booksOf(id);
        const entry = books.find(id) as never;
        const redemption = redemptions.find(id);
        // step does nothing at PayoutConfirmed, so complete is tried first. It returns false for
        // any other status, and then the normal step runs. A paid redemption therefore needs one
        // more call to become completed.
        if (!(redemption && redemptions.complete(redemption))) await books.step(entry);
        return books.describe(entry);
      }),
    expire: (id: string) =>
      turn.run(async () => {
        // Only these three books are searched; an id from the others is answered with 404.
        const books = require([orders, redemptions, purchases].find((known) => known.find(id)));
        books.expire(books.find(id) as never);
        // expire changes only the time. This step lets the books act on it, as when a redemption
        // without a deposit moves to Expired.
        await books.step(books.find(id) as never);
        return books.describe(books.find(id) as never);
      }),
    refund: (id: string) =>
      turn.run(async () => {
        const books = require([orders, redemptions].find((known) => known.find(id)));
        await books.refund(books.find(id) as never);
        return books.describe(books.find(id) as never);
      }),
    /** The ids of the newest records, for the start page. */
    newest: () => allBooks.flatMap((books) => books.all.slice(-1).map(({ id }) => id)),
  };
}
