import type {
  ActiveAssetDataResponse,
  AllMidsResponse,
  CandleSnapshotResponse,
  ClearinghouseStateResponse,
  FrontendOpenOrdersResponse,
  HistoricalOrdersResponse,
  L2BookResponse,
  MetaAndAssetCtxsResponse,
  MetaResponse,
  OrderStatusResponse,
  PerpDexsResponse,
  PortfolioResponse,
  ReferralResponse,
  SpotClearinghouseStateResponse,
  SpotMetaResponse,
  TwapHistoryResponse,
  UserFeesResponse,
  UserFillsResponse,
} from '@nktkas/hyperliquid';
import * as v from 'valibot';
import { accountOf } from '../../chain/keys';
import {
  Account,
  equityOf,
  liquidationPriceOf,
  maintenanceOf,
  marginOf,
  type Position,
  profitOf,
  worthOf,
} from './Account';
import { findOrder, LOCAL_REFERRAL_CODE } from './actions';
import { abs, divideUp, most, ratio, sum, writeUnits, writeUsd } from './amounts';
import type { Exchange } from './Exchange';
import type { Market } from './Market';
import { type DexSeed, spotTokens } from './marketSeeds';
import { describeOrder, isActive, type Order } from './Order';
import type { Twap } from './TwapDesk';

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;
const MAX_ROWS = 2_000;
const MAX_FUNDINGS = 500;
const MAX_CANDLES = 5_000;
const BOOK_LEVELS = 20;

/** The address that earns builder fees and referrals on the exchange. */
export const localBuilder = accountOf('perps-builder').address;

export const INTERVAL_MS: Readonly<Record<string, number>> = {
  '1m': 60_000,
  '3m': 180_000,
  '5m': 300_000,
  '15m': 900_000,
  '30m': 1_800_000,
  '1h': HOUR_MS,
  '2h': 2 * HOUR_MS,
  '4h': 4 * HOUR_MS,
  '8h': 8 * HOUR_MS,
  '12h': 12 * HOUR_MS,
  '1d': DAY_MS,
  '3d': 3 * DAY_MS,
  '1w': 7 * DAY_MS,
  '1M': 30 * DAY_MS,
};

const AskSchema = v.looseObject({
  type: v.string(),
  user: v.optional(
    v.pipe(
      v.string(),
      v.regex(/^0x[\da-f]{40}$/i),
      v.transform((address) => address.toLowerCase()),
    ),
  ),
  dex: v.optional(v.string()),
  coin: v.optional(v.string()),
  startTime: v.nullish(v.number()),
  endTime: v.nullish(v.number()),
});
export type Ask = v.InferOutput<typeof AskSchema>;

/** Answers `POST /info`; undefined for unknown requests. */
export function answerInfo(exchange: Exchange, body: unknown): { answer: unknown } | undefined {
  const ask = v.parse(AskSchema, body);
  exchange.advance();
  const read = Object.hasOwn(READERS, ask.type) ? READERS[ask.type] : undefined;
  return read && { answer: read({ exchange, ask, account: exchange.find(ask.user ?? '') }) };
}

type Call = { exchange: Exchange; ask: Ask; account?: Account };

const READERS: Record<string, (call: Call) => unknown> = {
  perpDexs: ({ exchange }) => exchange.dexes.map(describeDex) satisfies PerpDexsResponse,
  meta: ({ exchange, ask }) => describeMeta(exchange, ask.dex),
  metaAndAssetCtxs: ({ exchange, ask }): MetaAndAssetCtxsResponse => [
    describeMeta(exchange, ask.dex),
    marketsOf(exchange, ask.dex).map((market) => describeContext(exchange, market)),
  ],
  spotMeta: (): SpotMetaResponse => ({
    universe: [{ tokens: [1, 0], name: '@1', index: 1, isCanonical: false }],
    tokens: spotTokens.map((token, index) => ({
      ...token,
      index,
      isCanonical: index === 0,
      evmContract: null,
      fullName: null,
      deployerTradingFeeShare: '0.0',
    })),
  }),
  allMids: ({ exchange, ask }) => listMids(exchange, ask.dex),
  l2Book: ({ exchange, ask }) => describeBook(exchange, ask),
  candleSnapshot: ({ exchange, ask }) => {
    const schema = v.object({
      coin: v.string(),
      interval: v.picklist(Object.keys(INTERVAL_MS)),
      startTime: v.number(),
      endTime: v.nullish(v.number()),
    });
    const { coin, interval, startTime, endTime } = v.parse(schema, ask.req);
    const market = exchange.findMarket(coin);
    return market ? listCandles({ exchange, market, interval, startTime, endTime: endTime ?? exchange.now() }) : [];
  },

  activeAssetData: ({ exchange, ask, account }): ActiveAssetDataResponse | null => {
    const market = exchange.findMarket(ask.coin ?? '');
    if (!market || !ask.user) return null;
    const { isCross, value } = (account ?? new Account('0x', exchange.dexes)).leverageOf(market);
    const free = writeUsd(account?.free(market.dex) ?? 0n);
    return {
      user: ask.user as `0x${string}`,
      coin: market.coin,
      leverage: isCross
        ? { type: 'cross', value: Number(value) }
        : { type: 'isolated', value: Number(value), rawUsd: '0.0' },
      maxTradeSzs: ['0.0', '0.0'],
      availableToTrade: [free, free],
      markPx: writePrice(market, market.mark),
    };
  },
  clearinghouseState: ({ exchange, ask, account }) => describeState(exchange, account, ask.dex),
  spotClearinghouseState: ({ exchange, account }) => describeSpot(exchange, account),
  frontendOpenOrders: ({ ask, account }) => listOpenOrders(account, ask.dex),
  historicalOrders: ({ account }): HistoricalOrdersResponse =>
    [...(account?.orders ?? [])].reverse().slice(0, MAX_ROWS).map(describeProgress),
  orderStatus: ({ ask, account }): OrderStatusResponse => {
    const order = account && findOrder(account, v.parse(v.union([v.number(), v.string()]), ask.oid));
    return order ? { status: 'order', order: describeProgress(order) } : { status: 'unknownOid' };
  },
  userFills: ({ ask, account }) => listFills(account, ask).slice(0, MAX_ROWS),
  userFillsByTime: ({ ask, account }) => {
    const oldestFirst = listFills(account, ask)
      .reverse()
      .filter(isWithin(ask, ({ time }) => time));
    return (ask.reversed ? oldestFirst.reverse() : oldestFirst).slice(0, MAX_ROWS);
  },
  userFunding: ({ ask, account }) =>
    (account?.fundings ?? []).filter(isWithin(ask, ({ time }) => time)).slice(0, MAX_FUNDINGS),
  twapHistory: ({ exchange, account }) =>
    exchange.twaps.all
      .filter((twap) => twap.account === account)
      .map(describeTwap)
      .reverse(),
  userNonFundingLedgerUpdates: ({ ask, account }) =>
    (account?.ledger ?? []).filter(isWithin(ask, ({ time }) => time)).slice(0, MAX_ROWS),
  userFees: (): UserFeesResponse => FEES,
  userAbstraction: ({ account }) => account?.mode ?? 'default',
  userToMultiSigSigners: () => null,
  userRole: ({ account }) => ({ role: account ? 'user' : 'missing' }),
  maxBuilderFee: ({ ask, account }) => Number(account?.builderFees.get(String(ask.builder).toLowerCase()) ?? 0n),
  approvedBuilders: ({ account }) => [...(account?.builderFees.keys() ?? [])],
  perpsAtOpenInterestCap: ({ exchange, ask }) => listCapped(exchange, ask.dex),
  referral: ({ ask, account }) => describeReferral(ask.user, account),
  portfolio: ({ exchange, account }) => describePortfolio(exchange, account),
};

const describeTwap = (twap: Twap): TwapHistoryResponse[number] => ({
  time: Math.floor(twap.startedAt / 1_000),
  state: {
    coin: twap.market.coin,
    executedNtl: writeUsd(twap.spent),
    executedSz: writeSize(twap.market, twap.done),
    minutes: twap.minutes,
    randomize: false,
    reduceOnly: twap.reduceOnly,
    side: twap.isBuy ? 'B' : 'A',
    stopPx: null,
    sz: writeSize(twap.market, twap.size),
    timestamp: twap.startedAt,
    trigger: null,
    user: twap.account.address,
  },
  status: { status: twap.state },
  twapId: twap.id,
});

const isWithin =
  <Row>({ startTime, endTime }: Ask, timeOf: (row: Row) => number) =>
  (row: Row): boolean =>
    timeOf(row) >= (startTime ?? 0) && timeOf(row) <= (endTime ?? Number.POSITIVE_INFINITY);

export const marketsOf = (exchange: Exchange, dex = ''): Market[] =>
  exchange.markets.filter((market) => market.dex.name === dex);

const writePrice = (market: Market, price: bigint): string => writeUnits(price, market.priceDecimals);
const writeSize = (market: Market, size: bigint): string => writeUnits(size, market.seed.szDecimals);

function describeDex({ name, fullName, deployerFeeScale, markets }: DexSeed): PerpDexsResponse[number] {
  if (!name) return null;
  return {
    name,
    fullName,
    deployer: localBuilder,
    oracleUpdater: null,
    feeRecipient: null,
    assetToStreamingOiCap: markets.map(({ coin }) => [coin, '10000000.0']),
    subDeployers: [],
    deployerFeeScale,
    lastDeployerFeeScaleChangeTime: '1970-01-01T00:00:00',
    assetToFundingMultiplier: [],
    assetToFundingInterestRate: [],
  };
}

function describeMeta(exchange: Exchange, dex?: string): MetaResponse {
  const markets = marketsOf(exchange, dex);
  const leverages = [...new Set(markets.map(({ seed }) => seed.maxLeverage))];
  return {
    universe: markets.map(({ seed }) => ({
      szDecimals: seed.szDecimals,
      name: seed.coin,
      maxLeverage: seed.maxLeverage,
      marginTableId: seed.maxLeverage,
      ...(seed.marginMode && { onlyIsolated: true, marginMode: seed.marginMode }),
      ...(seed.isDelisted && { isDelisted: true }),
      ...(seed.hasGrowthMode && { growthMode: 'enabled' as const }),
    })),
    marginTables: leverages.map((maxLeverage) => [
      maxLeverage,
      { description: '', marginTiers: [{ lowerBound: '0.0', maxLeverage }] },
    ]),
    collateralToken: exchange.findDex(dex)?.collateralToken ?? 0,
  };
}

export function describeContext(exchange: Exchange, market: Market): MetaAndAssetCtxsResponse[1][number] {
  const { seed, mark, mid, fundingRate } = market;
  const held = sum(exchange.accounts.values(), (account) => most(0n, account.positions.get(market)?.size ?? 0n));
  const usual = BigInt(Math.round((seed.openInterestUsd / seed.price) * 10 ** seed.szDecimals));
  const price = writePrice(market, mark);
  return {
    prevDayPx: writePrice(market, market.priceADayBefore(exchange.now())),
    dayNtlVlm: seed.dayVolumeUsd.toFixed(1),
    markPx: price,
    midPx: mid === undefined ? null : writePrice(market, mid),
    funding: writeUnits(fundingRate, 9),
    openInterest: writeSize(market, usual + held),
    premium: seed.isDelisted ? null : '0.0',
    oraclePx: price,
    impactPxs: seed.isDelisted ? null : [price, price],
    dayBaseVlm: (seed.dayVolumeUsd / seed.price).toFixed(1),
  };
}

export function listMids(exchange: Exchange, dex?: string): AllMidsResponse {
  return Object.fromEntries(
    marketsOf(exchange, dex).flatMap((market) => {
      const { coin, mid } = market;
      return mid === undefined ? [] : [[coin, writePrice(market, mid)]];
    }),
  );
}

export function listCapped(exchange: Exchange, dex?: string): string[] {
  return marketsOf(exchange, dex)
    .filter(({ isAtOpenInterestCap }) => isAtOpenInterestCap)
    .map(({ coin }) => coin);
}

export function describeBook(exchange: Exchange, { coin, nSigFigs, mantissa }: Ask): L2BookResponse {
  const market = exchange.findMarket(coin ?? '');
  if (!market) return null;
  exchange.quote(market);
  const gather = (orders: readonly Order[], isBuy: boolean) => {
    const levels = new Map<bigint, { size: bigint; count: number }>();
    for (const { price, size } of orders) {
      const step = stepOf({ price, figures: Number(nSigFigs ?? 0), mantissa: Number(mantissa ?? 1) });
      const level = isBuy ? price - (price % step) : divideUp(price, step) * step;
      const known = levels.get(level) ?? { size: 0n, count: 0 };
      levels.set(level, { size: known.size + size, count: known.count + 1 });
    }
    return [...levels].slice(0, BOOK_LEVELS).map(([price, { size, count }]) => ({
      px: writePrice(market, price),
      sz: writeSize(market, size),
      n: count,
    }));
  };
  return { coin: market.coin, time: exchange.now(), levels: [gather(market.bids, true), gather(market.asks, false)] };
}

/**
 * The step between two grouped prices with so many significant digits; with 5 digits, `mantissa` makes it 2 or 5
 * times as large.
 */
function stepOf({ price, figures, mantissa }: { price: bigint; figures: number; mantissa: number }): bigint {
  if (!figures) return 1n;
  return 10n ** BigInt(Math.max(0, String(price).length - figures)) * BigInt(mantissa);
}

export function listCandles({
  exchange,
  market,
  interval,
  startTime,
  endTime,
}: {
  exchange: Exchange;
  market: Market;
  interval: string;
  startTime: number;
  endTime: number;
}): CandleSnapshotResponse {
  const length = INTERVAL_MS[interval]!;
  const last = Math.min(endTime, exchange.now());
  const first = Math.max(startTime, market.listedAt, last - MAX_CANDLES * length);
  const candles: CandleSnapshotResponse = [];
  const write = (price: number) => writePrice(market, market.toPrice(price));
  for (let start = Math.floor(first / length) * length; start <= last; start += length) {
    const dayVolume = market.seed.dayVolumeUsd / market.seed.price;
    const candle = market.history.candle({ start, end: Math.min(start + length, exchange.now() + 1), dayVolume });
    candles.push({
      t: start,
      T: start + length - 1,
      s: market.coin,
      i: interval as CandleSnapshotResponse[number]['i'],
      o: write(candle.open),
      c: write(candle.close),
      h: write(candle.high),
      l: write(candle.low),
      v: candle.volume.toFixed(market.seed.szDecimals),
      n: candle.trades,
    });
  }
  return candles;
}

export function describeState(
  exchange: Exchange,
  account: Account | undefined,
  dexName?: string,
): ClearinghouseStateResponse {
  const dex = exchange.findDex(dexName);
  const positions = account && dex ? account.positionsOn(dex) : [];
  const cross = positions.filter(({ isCross }) => isCross);
  const summarize = (chosen: readonly Position[], cash: bigint) => ({
    accountValue: writeUsd(cash + sum(chosen, worthOf)),
    totalNtlPos: writeUsd(sum(chosen, ({ market, size }) => market.worth(size))),
    totalRawUsd: writeUsd(cash),
    totalMarginUsed: writeUsd(sum(chosen, marginUsedBy)),
  });
  const cash = (dex && account?.cash.get(dex.name)) ?? 0n;
  const withdrawable = account && dex && !account.isUnified ? account.withdrawable(dex) : 0n;
  return {
    marginSummary: summarize(positions, cash + sum(positions, (position) => (position.isCross ? 0n : position.cash))),
    crossMarginSummary: summarize(cross, cash),
    crossMaintenanceMarginUsed: writeUsd(sum(cross, maintenanceOf)),
    withdrawable: writeUsd(withdrawable),
    assetPositions: positions.map((position) => ({ type: 'oneWay', position: describePosition(account!, position) })),
    time: exchange.now(),
  };
}

const marginUsedBy = (position: Position): bigint => (position.isCross ? marginOf(position) : equityOf(position));

function describePosition(
  account: Account,
  position: Position,
): ClearinghouseStateResponse['assetPositions'][number]['position'] {
  const { market, size, entry, leverage, isCross, cash, funding } = position;
  const liquidationPrice = liquidationPriceOf(account, position);
  return {
    coin: market.coin,
    szi: writeSize(market, size),
    leverage: isCross
      ? { type: 'cross', value: Number(leverage) }
      : { type: 'isolated', value: Number(leverage), rawUsd: writeUsd(cash) },
    entryPx: writePrice(market, entry / abs(size)),
    positionValue: writeUsd(market.worth(size)),
    unrealizedPnl: writeUsd(profitOf(position)),
    returnOnEquity: ratio(profitOf(position) * leverage, entry),
    liquidationPx: liquidationPrice === undefined ? null : writeUnits(liquidationPrice, market.priceDecimals + 4),
    marginUsed: writeUsd(marginUsedBy(position)),
    maxLeverage: market.seed.maxLeverage,
    cumFunding: {
      allTime: writeUsd(funding.allTime),
      sinceOpen: writeUsd(funding.sinceOpen),
      sinceChange: writeUsd(funding.sinceChange),
    },
  };
}

export function describeSpot(exchange: Exchange, account?: Account): SpotClearinghouseStateResponse {
  return {
    balances: [...(account?.spot ?? [])].map(([token, amount]) => {
      // The dollars of a unified account contain the value of its positions, and their margin is on hold.
      const isShared = account?.isUnified && token === 0;
      const total = isShared ? account.value : amount;
      const free = isShared ? account.withdrawable(exchange.findDex()!) : amount;
      return {
        coin: spotTokens[token]!.name,
        token,
        total: writeUsd(total),
        hold: writeUsd(most(0n, total - free)),
        entryNtl: '0.0',
      };
    }),
  };
}

export function listOpenOrders(account?: Account, dex = ''): FrontendOpenOrdersResponse {
  const orders = (account?.orders ?? []).filter((order) => order.market.dex.name === dex && isActive(order));
  return orders.reverse().map(describeOrder);
}

const describeProgress = (order: Order): HistoricalOrdersResponse[number] => ({
  order: describeOrder(order),
  status: order.state,
  statusTimestamp: order.stateAt,
});

/** Lists fills, the newest first. `aggregateByTime` joins the simultaneous fills of one order. */
function listFills(account: Account | undefined, { aggregateByTime }: Ask): UserFillsResponse {
  const fills = [...(account?.fills ?? [])];
  if (!aggregateByTime) return fills;
  const groups = new Map<string, UserFillsResponse>();
  for (const fill of fills) {
    const key = `${fill.oid} ${fill.time} ${fill.hash}`;
    groups.set(key, [...(groups.get(key) ?? []), fill]);
  }
  return [...groups.values()].map((group) => {
    const total = (read: (fill: UserFillsResponse[number]) => number) =>
      Number(group.reduce((whole, fill) => whole + read(fill), 0).toFixed(8));
    const size = total(({ sz }) => Number(sz));
    return {
      ...group.at(-1)!,
      sz: String(size),
      px: String(Number((total(({ px, sz }) => Number(px) * Number(sz)) / size).toFixed(6))),
      fee: String(total(({ fee }) => Number(fee))),
      closedPnl: String(total(({ closedPnl }) => Number(closedPnl))),
    };
  });
}

function describeReferral(user: string | undefined, account: Account | undefined): ReferralResponse {
  const isBuilder = user === localBuilder.toLowerCase();
  return {
    referredBy: account?.referrerCode ? { referrer: localBuilder, code: account.referrerCode } : null,
    cumVlm: writeUsd(account?.volume ?? 0n),
    unclaimedRewards: '0.0',
    claimedRewards: '0.0',
    builderRewards: '0.0',
    referrerState: isBuilder
      ? { stage: 'ready', data: { code: LOCAL_REFERRAL_CODE, nReferrals: 0, referralStates: [] } }
      : { stage: 'needToTrade', data: { required: '10000.0' } },
    rewardHistory: [],
    tokenToState: [],
  };
}

function describePortfolio(exchange: Exchange, account?: Account): PortfolioResponse {
  const now = exchange.now();
  const values = account
    ? [...account.values, { time: now, value: account.value, profit: account.value - account.paidIn }]
    : [];
  const since = (days: number) => {
    const from = now - days * DAY_MS;
    // The last value before the period is its start value.
    const before = values.findLast(({ time }) => time < from);
    const rows = [...(before ? [{ ...before, time: from }] : []), ...values.filter(({ time }) => time >= from)];
    return {
      accountValueHistory: rows.map(({ time, value }): [number, string] => [time, writeUsd(value)]),
      pnlHistory: rows.map(({ time, profit }): [number, string] => [time, writeUsd(profit - rows[0]!.profit)]),
      vlm: writeUsd(account?.volume ?? 0n),
    };
  };
  const [day, week, month, allTime] = [1, 7, 30, 100_000].map(since) as [Span, Span, Span, Span];
  return [
    ['day', day],
    ['week', week],
    ['month', month],
    ['allTime', allTime],
    ['perpDay', day],
    ['perpWeek', week],
    ['perpMonth', month],
    ['perpAllTime', allTime],
  ];
}

type Span = PortfolioResponse[0][1];

const FEES: UserFeesResponse = {
  dailyUserVlm: [],
  feeSchedule: {
    cross: '0.00045',
    add: '0.00015',
    spotCross: '0.0007',
    spotAdd: '0.0004',
    tiers: { vip: [], mm: [] },
    referralDiscount: '0.0',
    stakingDiscountTiers: [],
  },
  userCrossRate: '0.00045',
  userAddRate: '0.00015',
  userSpotCrossRate: '0.0007',
  userSpotAddRate: '0.0004',
  activeReferralDiscount: '0.0',
  trial: null,
  feeTrialEscrow: '0.0',
  nextTrialAvailableTimestamp: null,
  stakingLink: null,
  activeStakingDiscount: { bpsOfMaxSupply: '0.0', discount: '0.0' },
};
