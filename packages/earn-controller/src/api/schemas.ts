/*
 * Checks answers of unknown shape with valibot and turns them into the types of records.ts. Small
 * schemas for ids, percentages and rates are the building blocks of the exported ones. Where a
 * schema is annotated with a record type, the compiler reports an output that no longer fits that
 * type. Accounts and exit requests are plain arrays, in which one invalid entry fails the whole
 * parse, while the other lists go through usableEntries.
 */
import {
  AddressSchema,
  AmountSchema,
  ChainNumberSchema,
  DecimalAmountSchema,
  detail,
  LabelSchema,
  PriceSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import type {
  DailyReward,
  HistoricMarketApys,
  LendingMarket,
  LendingPositionHistoryEntry,
  LendingPositionRecord,
  PooledStakesAnswer,
  TronWitnesses,
  VaultApyAverages,
  VaultDailyApy,
  VaultMetadata,
} from './records';

/** Ids are used in paths and never shown. */
const IdSchema = v.pipe(v.string(), v.regex(/^[\w.:-]{1,200}$/));
/** A percentage from 0 to 100, for rates and fees. */
const PercentSchema = v.pipe(
  DecimalAmountSchema,
  v.check((percent) => Number(percent) < 1000),
);
/**
 * Rates are numbers here, while PercentSchema keeps decimal strings. A rate of exactly 1000 still
 * passes.
 */
const RateSchema = v.pipe(PriceSchema, v.maxValue(1000));

/**
 * A missing or malformed withdrawalTimestamp becomes "0", the value for an unknown time, so it
 * does not reject the request. The index needs its own literal for "-1", which
 * isExitRequestClaimable compares as exactly that text.
 */
const ExitRequestSchema = v.object({
  positionTicket: AmountSchema,
  withdrawalTimestamp: v.fallback(AmountSchema, '0'),
  exitQueueIndex: v.union([AmountSchema, v.literal('-1')]),
  timestamp: AmountSchema,
  totalShares: AmountSchema,
  leftShares: detail(AmountSchema),
  claimedAssets: detail(AmountSchema),
});

// One invalid exit request makes the whole response invalid, since its money would silently be missing.
export const PooledStakesSchema: v.GenericSchema<unknown, PooledStakesAnswer> = v.object({
  accounts: v.array(
    v.object({
      account: AddressSchema,
      assets: AmountSchema,
      lifetimeRewards: AmountSchema,
      exitRequests: v.array(ExitRequestSchema),
    }),
  ),
  exchangeRate: v.pipe(
    DecimalAmountSchema,
    v.check((rate) => Number(rate) > 0),
  ),
});

export const EligibilitySchema = v.object({ eligible: v.boolean() });

/**
 * No field has a fallback, so a single invalid one fails the whole parse.
 */
export const VaultMetadataSchema: v.GenericSchema<unknown, VaultMetadata> = v.object({
  vaultAddress: AddressSchema,
  apy: PercentSchema,
  feePercent: PercentSchema,
  capacity: AmountSchema,
  totalAssets: AmountSchema,
});

export const VaultDailyApysSchema: v.GenericSchema<unknown, VaultDailyApy[]> = usableEntries(
  v.object({ timestamp: TimeMsSchema, dailyApy: PercentSchema }),
);

/**
 * All six periods are required; an answer that lacks one of them is rejected as a whole.
 */
export const VaultApyAveragesSchema: v.GenericSchema<unknown, VaultApyAverages> = v.object({
  oneDay: PercentSchema,
  oneWeek: PercentSchema,
  oneMonth: PercentSchema,
  threeMonths: PercentSchema,
  sixMonths: PercentSchema,
  oneYear: PercentSchema,
});

/**
 * The transform takes the list out of its wrapper, so the parsed result is the array itself and
 * not an object with `rewards`.
 */
export const DailyRewardsSchema: v.GenericSchema<unknown, DailyReward[]> = v.pipe(
  v.object({ rewards: usableEntries(v.object({ timestamp: TimeMsSchema, reward: AmountSchema })) }),
  v.transform(({ rewards }) => rewards),
);

/**
 * Used for the list of markets and also inside each position, so a stricter rule here also rejects
 * positions in such a market.
 */
const MarketSchema: v.GenericSchema<unknown, LendingMarket> = v.object({
  id: IdSchema,
  chainId: ChainNumberSchema,
  protocol: IdSchema,
  name: LabelSchema,
  address: AddressSchema,
  netSupplyRate: RateSchema,
  underlying: v.object({ address: AddressSchema }),
  outputToken: v.object({ address: AddressSchema }),
});

/**
 * The wrapper object stays in the result, unlike in DailyRewardsSchema.
 */
export const MarketsSchema = v.object({ markets: usableEntries(MarketSchema) });
export const PositionsSchema = v.object({
  positions: usableEntries<LendingPositionRecord>(
    v.object({ id: IdSchema, chainId: ChainNumberSchema, assets: AmountSchema, market: MarketSchema }),
  ),
});
export const PositionHistorySchema = v.object({
  positionHistory: usableEntries<LendingPositionHistoryEntry>(
    v.object({ timestamp: TimeMsSchema, assets: AmountSchema, earned: AmountSchema }),
  ),
});

/**
 * Shared by the three periods below. The `averages` object itself must be present.
 */
const average = detail(v.object({ netSupplyRate: RateSchema }));
export const MarketApysSchema: v.GenericSchema<unknown, HistoricMarketApys> = v.object({
  apys: usableEntries(v.object({ timestamp: TimeMsSchema, apy: RateSchema })),
  averages: v.object({ sevenDay: average, thirtyDay: average, ninetyDay: average }),
});

export const WitnessesSchema: v.GenericSchema<unknown, TronWitnesses> = v.object({
  witnesses: usableEntries(
    v.object({
      address: v.pipe(v.string(), v.regex(/^T[1-9A-HJ-NP-Za-km-z]{33}$/)),
      name: LabelSchema,
      annualizedRate: PercentSchema,
    }),
  ),
});
