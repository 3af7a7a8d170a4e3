/*
 * Answers HTTP requests about pooled staking, lending markets and Tron witnesses, mixing contract
 * values from the local chains with rates computed from the date. Handlers first turn path and
 * query text into addresses and chain IDs, then read through `readVault` or the lending pool and
 * send big amounts as decimal strings. Before a contract is read, `hasChainStarted` is checked,
 * and a fixed value takes the place of the reading if the chain is not running. The handlers share
 * a short-lived cache of stakes and the creation time, from which reward days are counted. The
 * other scenarios replace some answers of `normal` or all of them.
 */
import { type Address, formatUnits, getAddress, isAddress, parseAbi } from 'viem';
import { readContract } from '../../chain/contracts';
import { LENDING_POOL, type LentToken, lentTokens } from '../../chain/lendingPlaces';
import { stakingChains, stakingVault } from '../../chain/stakingPlaces';
import { RequestError } from '../../http';
import type { Answer, Backend, Surroundings } from '../backend';
import { endpoints, readList } from '../route';
import { witnesses } from '../tron/witnesses';

const DAY_MS = 86_400_000;
/**
 * The keys become the field names of the averages answer; the values are the days that each
 * average spans.
 */
const AVERAGES = { oneDay: 1, oneWeek: 7, oneMonth: 30, threeMonths: 90, sixMonths: 180, oneYear: 365 };
/** How long answers about an account are cached, unless a request asks for fresh ones. */
const CACHE_MS = 30_000;

/**
 * The declared results end at the third one because `describeMarket` takes the rate by its
 * position, `[2]`. Keep the order when changing this.
 */
const poolAbi = parseAbi([
  'function getReserveData(address asset) view returns (uint256 configuration, uint128 liquidityIndex, uint128 currentLiquidityRate)',
]);
const tokenAbi = parseAbi(['function balanceOf(address owner) view returns (uint256)']);

/** The staking service: pools, staked balances, lending markets and the witnesses on Tron. */
export function createStaking(world: Surroundings) {
  // The rewards handler counts the days of earning from here.
  const startedAt = world.now();
  // Answers about stakes, by chain ID and the raw `accounts` text. An outdated entry stays until
  // the next answer for its key replaces it.
  const remembered = new Map<string, { at: number; answer: object }>();

  // Does not check whether the chain is running, so callers must do that first. The result is
  // untyped, and callers cast it to what the vault function returns.
  const readVault = async (chainId: number, functionName: string, args: unknown[] = []) => {
    const { abi } = await readContract('staking/StakingVault');
    return world.chain(chainId).readContract({ address: stakingVault, abi, functionName, args });
  };

  const describeStakes = async (chainId: number, owner: Address) => {
    // A chain that was never started has no stakes; reading them would start it.
    if (!world.hasChainStarted(chainId)) return { account: owner, assets: '0', lifetimeRewards: '0', exitRequests: [] };
    // `exited` runs parallel to `queue`: the same index belongs to the same request. An amount of
    // zero there yields the index '-1' and leaves out the two claim fields. Negative rewards are
    // reported as '0'.
    const [assets, rewards, queue, exited] = (await readVault(chainId, 'describe', [owner])) as Described;
    // The wait is added to a timestamp in seconds, and the sum is turned into milliseconds: a
    // request at 1000 with a wait of 60 gives '1060000'.
    const wait = (await readVault(chainId, 'EXIT_WAIT')) as bigint;
    return {
      account: owner,
      assets: `${assets}`,
      lifetimeRewards: `${rewards > 0n ? rewards : 0n}`,
      exitRequests: queue.map(({ ticket, timestamp, shares }, index) => ({
        positionTicket: `${ticket}`,
        timestamp: `${timestamp}`,
        totalShares: `${shares}`,
        withdrawalTimestamp: `${(timestamp + wait) * 1000n}`,
        exitQueueIndex: exited[index] ? `${ticket}` : '-1',
        ...(exited[index] && { leftShares: '0', claimedAssets: `${exited[index]}` }),
      })),
    };
  };

  /** The yearly rate on a day, which varies a little. */
  const apyOf = (timestamp: number) => 3.1 + Math.sin(timestamp / DAY_MS / 9) * 0.22;
  // Lists midnights in UTC, newest first, starting with today's. Callers rely on index 0 being
  // today.
  const days = (count: number) => {
    const today = Math.floor(world.now() / DAY_MS) * DAY_MS;
    return Array.from({ length: count }, (_, index) => today - index * DAY_MS);
  };
  // The mean includes today. Since `apyOf` depends on nothing but the timestamp, averages agree
  // with the listed days, and they stay between 2.88 and 3.32.
  const averageOf = (count: number) => days(count).reduce((sum, day) => sum + apyOf(day), 0) / count;

  const describeMarket = async (chainId: number, { token, receipt }: LentToken) => {
    // The pool's rate has 27 decimals. Dividing by 1e25 leaves a percentage: 4 * 10^25 becomes 4.
    const rate = world.hasChainStarted(chainId)
      ? (
          await world.chain(chainId).readContract({
            address: LENDING_POOL,
            abi: poolAbi,
            functionName: 'getReserveData',
            args: [token.address],
          })
        )[2]
      : USUAL_LENDING_RATE;
    // The lower-case receipt address serves as the market's ID. Handlers compare it exactly with
    // the ID in the path.
    return {
      id: receipt.address.toLowerCase(),
      chainId,
      protocol: 'aave',
      name: receipt.name,
      address: LENDING_POOL,
      netSupplyRate: Number((Number(rate) / 1e25).toFixed(2)),
      underlying: { address: token.address },
      outputToken: { address: receipt.address },
    };
  };
  // Without a chain ID, the markets of all chains in `lentTokens` are listed. Its keys are texts,
  // hence the conversion before comparing.
  const listMarkets = async (chainId?: number) => {
    const places = Object.entries(lentTokens).filter(([id]) => !chainId || Number(id) === chainId);
    return Promise.all(places.flatMap(([id, lent]) => lent.map((one) => describeMarket(Number(id), one))));
  };
  const listPositions = async (owner: Address, chainId?: number) => {
    // Markets on idle chains are dropped before the balances are read, since `describeMarket` can
    // do without a running chain but the balance call can't.
    const markets = (await listMarkets(chainId)).filter((market) => world.hasChainStarted(market.chainId));
    const positions = await Promise.all(
      markets.map(async (market) => {
        // The owner's position is the balance of the market's receipt token, not of the underlying
        // one.
        const { address } = market.outputToken;
        const held = await world
          .chain(market.chainId)
          .readContract({ address, abi: tokenAbi, functionName: 'balanceOf', args: [owner] });
        return { id: `${owner.toLowerCase()}-${market.id}`, chainId: market.chainId, assets: `${held}`, market };
      }),
    );
    // Balances are texts by now, so an empty position is recognised by '0'.
    return positions.filter(({ assets }) => assets !== '0');
  };

  // Handlers take path values by position, in the order of the placeholders; an empty slot skips
  // one. Reordering a path means reordering its destructuring.
  const normal = endpoints({
    'GET /v1/pooled-staking/eligibility': ({ query }) => ({
      body: { eligible: readList(query.addresses).map(readAddress).length > 0 },
    }),
    'GET /v1/pooled-staking/stakes/:chainId': async ({ values: [chain], query }) => {
      const chainId = readPoolChain(chain);
      // The text is used as it came, so the same accounts in another order or letter case get an
      // entry of their own.
      const key = `${chainId} ${query.accounts}`;
      const known = remembered.get(key);
      // `resetCache` skips only this lookup. The fresh answer is still stored below and serves
      // later requests. Any non-empty text counts as set, even 'false'.
      if (known && !query.resetCache && world.now() - known.at < CACHE_MS) return { body: known.answer };
      // The answers keep the order of the request. One malformed address rejects the whole
      // request, and nothing is cached.
      const accounts = await Promise.all(
        readList(query.accounts).map((account) => describeStakes(chainId, readAddress(account))),
      );
      // With 18 decimals, the fallback is a rate of exactly 1, so shares and assets are worth the
      // same on an idle chain.
      const rate = world.hasChainStarted(chainId) ? ((await readVault(chainId, 'rate')) as bigint) : 10n ** 18n;
      const answer = { accounts, exchangeRate: formatUnits(rate, 18) };
      remembered.set(key, { at: world.now(), answer });
      return { body: answer };
    },
    'GET /v1/pooled-staking/vault/:chainId': async ({ values: [chain] }) => {
      const chainId = readPoolChain(chain);
      const total = world.hasChainStarted(chainId) ? await readVault(chainId, 'totalAssets') : 0n;
      return {
        body: {
          vaultAddress: stakingVault,
          apy: averageOf(7).toFixed(4),
          feePercent: '15',
          capacity: `${10n ** 24n}`,
          totalAssets: `${total}`,
        },
      };
    },
    'GET /v1/pooled-staking/vault/:chainId/apys': ({ values: [chain], query }) => {
      // Called for its 404 alone: the rates are the same on every chain.
      readPoolChain(chain);
      const list = days(Math.min(Number(query.days ?? 365), 730)).map((timestamp) => ({
        timestamp,
        dailyApy: apyOf(timestamp).toFixed(4),
      }));
      // The list starts with the newest day, so 'asc' reverses it. The lending rates below expect
      // 'ASC' in capitals instead.
      return { body: query.order === 'asc' ? list.reverse() : list };
    },
    'GET /v1/pooled-staking/vault/:chainId/apys/averages': ({ values: [chain] }) => {
      readPoolChain(chain);
      return {
        body: Object.fromEntries(Object.entries(AVERAGES).map(([name, count]) => [name, averageOf(count).toFixed(4)])),
      };
    },
    'GET /v1/pooled-staking/rewards/:chainId/:address': async ({ values: [chain, address = ''], query }) => {
      // An idle chain reports rewards of '0', which leads to an empty list below.
      const { lifetimeRewards } = await describeStakes(readPoolChain(chain), readAddress(address));
      // Spread the account's exact earnings evenly over the days.
      const count = Math.min(Math.max(1, Math.ceil((world.now() - startedAt) / DAY_MS)), Number(query.days ?? 730));
      // The division rounds down, so today's entry takes the rest and the sum stays exact: 10 over
      // 3 days gives 4 for today and 3 for each of the other two.
      const [total, share] = [BigInt(lifetimeRewards), BigInt(lifetimeRewards) / BigInt(count)];
      const rewards = days(count).map((timestamp, index) => ({
        timestamp,
        reward: `${index === 0 ? total - share * BigInt(count - 1) : share}`,
      }));
      return { body: { rewards: total > 0n ? rewards : [] } };
    },

    'GET /v1/lending/markets': async () => ({ body: { markets: await listMarkets() } }),
    'GET /v1/lending/:chainId/markets': async ({ values: [chain] }) => ({
      body: { markets: await listMarkets(Number(chain)) },
    }),
    'GET /v1/lending/positions/:address': async ({ values: [address = ''] }) => ({
      body: { positions: await listPositions(readAddress(address)) },
    }),
    'GET /v1/lending/:chainId/positions/:address': async ({ values: [chain, address = ''] }) => ({
      body: { positions: await listPositions(readAddress(address), Number(chain)) },
    }),
    'GET /v1/lending/:chainId/:protocol/:address/:marketId/:marketAddress/position/:positionId/history': async ({
      values: [chain, , address = '', marketId],
    }) => {
      const held = await listPositions(readAddress(address), Number(chain));
      // The history is a single point: the current balance, dated to today's midnight. It is empty
      // if the account holds nothing in this market.
      const positionHistory = held
        .filter(({ market }) => market.id === marketId)
        .map(({ assets }) => ({ timestamp: days(1)[0], assets, earned: '0' }));
      return { body: { positionHistory } };
    },
    'GET /v1/lending/:chainId/:protocol/markets/:marketId/apys': async ({ values: [chain, , marketId], query }) => {
      const market = (await listMarkets(Number(chain))).find(({ id }) => id === marketId);
      if (!market) throw new RequestError(404, 'There is no such market');
      // The rate swings by up to 0.4 around the market's current one: a market at 4 moves between
      // 3.6 and 4.4.
      const rateOf = (day: number) => Number((market.netSupplyRate + Math.sin(day / DAY_MS / 5) * 0.4).toFixed(4));
      const average = (count: number) => ({
        netSupplyRate: Number((days(count).reduce((sum, day) => sum + rateOf(day), 0) / count).toFixed(4)),
      });
      const apys = days(Math.min(Number(query.days ?? 30), 365)).map((timestamp) => ({
        timestamp,
        apy: rateOf(timestamp),
      }));
      return {
        body: {
          apys: query.order === 'ASC' ? apys.reverse() : apys,
          averages: { sevenDay: average(7), thirtyDay: average(30), ninetyDay: average(90) },
        },
      };
    },

    'GET /v1/tron-staking/:chainId/witnesses': ({ query }) => ({
      body: {
        witnesses: witnesses
          .filter(({ type }) => !query.witnessType || type === Number(query.witnessType))
          .map(({ address, name, annualizedRate }) => ({ address, name, annualizedRate })),
      },
    }),
  });

  // The scenarios that fall back to `normal` also share its cache.
  return {
    scenarios: {
      normal,
      'not-eligible': (request) =>
        request.path.endsWith('/eligibility') ? { body: { eligible: false } } : normal(request),
      /** An error in an answer with status 200. */
      exception: (): Answer => ({ body: { name: 'HttpException', status: 503, message: 'The pool is not answering' } }),
      /** No lending markets or positions. Pooled staking works as usual. */
      empty: (request) => {
        // One body carries the fields of all lending answers, so it fits whichever lending path
        // was asked for.
        if (request.path.includes('/lending/')) return { body: EMPTY_LENDING };
        return normal(request);
      },
      // Answers every path with values that a client can't use, such as a text in place of the
      // account list.
      wrong: () => ({ body: { accounts: 'many', exchangeRate: 'high', markets: 7, eligible: 'yes' } }),
    },
  } satisfies Backend;
}

/**
 * The results of the vault's `describe`, matched by position, so the order here must follow the
 * contract.
 */
type Described = [
  assets: bigint,
  rewards: bigint,
  queue: { ticket: bigint; timestamp: bigint; shares: bigint }[],
  exited: bigint[],
];

/** The lending rate while the chain is not running: 4 %, with 27 decimals. */
const USUAL_LENDING_RATE = 4n * 10n ** 25n;
const EMPTY_LENDING = { markets: [], positions: [], positionHistory: [], apys: [], averages: {} };

/**
 * Accepts any letter case, even with a wrong checksum, and returns the checksummed form.
 */
function readAddress(text: string): Address {
  if (!isAddress(text, { strict: false })) throw new RequestError(400, 'That is no address');
  return getAddress(text);
}

/**
 * Compares texts instead of parsing a number, so '01' does not pass for chain 1, and a missing
 * value finds nothing.
 */
function readPoolChain(text: string | undefined): number {
  const chainId = stakingChains.find((id) => `${id}` === text);
  if (!chainId) throw new RequestError(404, 'There is no pool on this chain');
  return chainId;
}
