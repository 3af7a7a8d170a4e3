/*
 * Puts the books of money accounts behind HTTP routes and offers scenarios that damage single
 * answers. A request passes the profile check, then its address is validated, then the books read
 * the chain; amounts leave as decimal strings because JSON has no bigint. The scenarios that spoil
 * one route reuse the others unchanged, while `empty` and `wrong` answer without any check. The
 * command changes the rate on the chain, which later reads then pick up.
 */
import { AddressSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { type Address, encodeFunctionData } from 'viem';
import { readContract } from '../../chain/contracts';
import { MONEY_CHAIN_ID, moneyContracts } from '../../chain/moneyPlaces';
import { RequestError } from '../../http';
import { requireProfile } from '../authentication';
import { type Answer, type Backend, command, type Surroundings } from '../backend';
import { endpoints, type Route } from '../route';
import { createMoneyBooks } from './createMoneyBooks';

const DAY_MS = 86_400_000;
/**
 * Window lengths in milliseconds. The infinite one puts the start at minus infinity, so every
 * movement counts as paid in during the window.
 */
const WINDOWS: Record<string, number | undefined> = {
  day: DAY_MS,
  week: 7 * DAY_MS,
  month: 30 * DAY_MS,
  year: 365 * DAY_MS,
  lifetime: Number.POSITIVE_INFINITY,
};
const PAGE_SIZE = 20;

/** The money API: balances, interest, card payments and the vault's rate. */
export function createMoneyAccount(world: Surroundings) {
  const books = world.use(createMoneyBooks);

  // Runs the profile check before the route. Its result is dropped, so only a throw keeps the
  // route from running.
  const signedIn =
    (answer: Route): Route =>
    async (request) => {
      await requireProfile(request);
      return answer(request);
    };
  const readPositions: Route = async ({ values: [account] }) => {
    const { held, worth } = await books.readBalance(readAddress(account));
    const balance = { kusd_balance: `${held}`, vkusd_value_in_kusd: `${worth}`, total_balance: `${held + worth}` };
    return { body: { balance } };
  };
  const readHistory: Route = async ({ query, values: [account] }) => {
    const all = await books.listCardMovements(readAddress(account));
    // The cursor is an offset into the newest-first list. With 45 items and the default limit,
    // cursor 20 returns items 20 to 39 and the next cursor "40"; the page after that has no
    // `nextCursor`.
    const start = Number(query.cursor ?? 0);
    const end = start + Math.min(Number(query.limit ?? PAGE_SIZE), 100);
    return { body: { items: all.slice(start, end), ...(end < all.length && { nextCursor: `${end}` }) } };
  };
  const routes = {
    'GET /v1/positions/:account': signedIn(readPositions),
    'GET /v1/positions/:account/interest': signedIn(async ({ query, values: [account] }) => {
      const length = WINDOWS[query.window ?? ''];
      if (length === undefined) throw new RequestError(400, 'Unknown window');
      return { body: { interest: `${await books.readInterest(readAddress(account), world.now() - length)}` } };
    }),
    'GET /v1/positions/:account/history': signedIn(readHistory),
    'GET /v1/vaults/:vault/rate-history': signedIn(async () => {
      // Reading the rate would start the chain, so a fixed rate is given until something else has
      // started it.
      const rate = world.hasChainStarted(MONEY_CHAIN_ID) ? await books.readRate() : 1_034_117n;
      return { body: { rates: [{ time: world.now(), rate: `${rate}` }] } };
    }),
  };
  const normal = endpoints(routes);
  // Replaces only the positions route, as the later key wins over the spread. `change` runs after
  // the profile check and the normal read, so those can still fail first.
  const withPositions = (change: (answer: Answer) => Answer) =>
    endpoints({
      ...routes,
      'GET /v1/positions/:account': signedIn(async (request) => change(await readPositions(request))),
    });

  // In `wrong-sum` the parts add up to 12 while the total says 13. `bad-item` puts a negative
  // numeric amount and a null before the real items, so a client has to sort out single entries.
  return {
    scenarios: {
      normal,
      'null-balance': withPositions(() => ({ body: { balance: null } })),
      'wrong-sum': withPositions(() => ({
        body: { balance: { kusd_balance: '5', vkusd_value_in_kusd: '7', total_balance: '13' } },
      })),
      'bad-item': endpoints({
        ...routes,
        'GET /v1/positions/:account/history': signedIn(async (request) => {
          const { body } = (await readHistory(request)) as { body: { items: unknown[] } };
          return { body: { ...body, items: [{ kind: 'card', amount: -3 }, null, ...body.items] } };
        }),
      }),
      // `/rate-history` doesn't end in `/history`, because a hyphen stands before the word, so the
      // first test leaves it for the third.
      empty: ({ path }) => ({
        body: path.endsWith('/history')
          ? { items: [] }
          : path.endsWith('/interest')
            ? { interest: '0' }
            : path.endsWith('/rate-history')
              ? { rates: [] }
              : { balance: { kusd_balance: '0', vkusd_value_in_kusd: '0', total_balance: '0' } },
      }),
      wrong: () => ({ body: { balance: 7, items: 'none', interest: -1 } }),
    },
    commands: {
      changeRate: command({
        input: v.object({ percent: v.number() }),
        // Scales percent by 10_000 for the contract: 1 becomes 10_000 and 0.25 becomes 2_500.
        // Rounding is needed because BigInt throws on a fraction.
        run: async ({ percent }) => {
          const { abi } = await readContract('money/MoneyAccountant');
          const hash = await world.sendAs('money', {
            chainId: MONEY_CHAIN_ID,
            to: moneyContracts.accountant,
            data: encodeFunctionData({ abi, functionName: 'change', args: [BigInt(Math.round(percent * 10_000))] }),
          });
          // Waits until the change is in a block, so that a read after the command sees the new
          // rate.
          await world.chain(MONEY_CHAIN_ID).waitForTransactionReceipt({ hash });
        },
        button: { label: 'Change what money accounts are worth', example: { percent: 1 } },
      }),
    },
  } satisfies Backend;
}

/**
 * Throws a 400 for a missing or malformed address, and otherwise narrows the type for the callers.
 */
function readAddress(value: string | undefined): Address {
  if (!v.is(AddressSchema, value)) throw new RequestError(400, 'No address');
  return value;
}
