/*
 * Describes the back end's answers as valibot schemas, from which the static types are inferred.
 * Small schemas for figures, shares and texts make up traders, trades and positions, and these
 * make up the answers that the service parses. A wrong required field makes its entry invalid,
 * while one wrapped in `detail` or `v.fallback` is given up and the entry kept. `listOf` then
 * removes invalid entries and duplicates. The objects are loose, so fields not named here pass
 * through unchecked.
 */
import { detail, FigureSchema, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

/** In dollars or percent. Larger numbers make no sense, and would break the layout. */
const Figure = v.pipe(v.number(), v.minValue(-1e13), v.maxValue(1e13));
/**
 * For figures an entry can do without: `'much'` or 1e300 becomes undefined. A plain `Figure` would
 * make the entry invalid instead.
 */
const Amount = detail(Figure);
/** From 0 to 1. */
const Share = detail(v.pipe(v.number(), v.minValue(0), v.maxValue(1)));
/**
 * Longer text is refused, not cut, so 501 characters in a required field make the entry invalid.
 */
const Text = v.pipe(v.string(), v.maxLength(500));
/** All trades are drawn at once, in a list and in a chart. */
const MOST_TRADES = 1_000;

/** The usable entries without duplicates. Refuses a list whose entries are all invalid. */
const listOf = <Entry>(schema: v.GenericSchema<unknown, Entry>, idOf: (entry: Entry) => unknown) =>
  v.pipe(
    v.array(v.unknown()),
    v.check((entries) => entries.length === 0 || entries.some((entry) => v.is(schema, entry))),
    usableEntries(schema),
    v.transform((entries) => [...new Map(entries.map((entry) => [idOf(entry), entry])).values()]),
  );

/** One trade. Additional fields from the service are kept. */
export const TradeStruct = v.looseObject({
  direction: v.picklist(['buy', 'sell']),
  intent: v.picklist(['enter', 'exit']),
  category: v.optional(v.string()),
  classification: v.nullish(v.picklist(['spot', 'perp', 'send', 'receive'])),
  perpPositionType: v.nullish(v.picklist(['long', 'short'])),
  perpLeverage: Amount,
  tokenAmount: FigureSchema,
  usdCost: Figure,
  marketCap: Amount,
  /** In seconds or milliseconds. */
  timestamp: v.number(),
  transactionHash: v.string(),
});
export type Trade = v.InferOutput<typeof TradeStruct>;

/** The traders choose their own names and pictures. */
const TraderSchema = v.looseObject({
  profileId: v.pipe(Text, v.minLength(1)),
  address: v.fallback(LabelSchema, ''),
  username: detail(LabelSchema),
  imageUrl: detail(v.string()),
});

/**
 * The units differ: `roiPercent` is in percent, `winRate` a share. A win rate of 55 is above 1, so
 * it is dropped and the leader stays.
 */
const LeaderSchema = v.looseObject({
  ...TraderSchema.entries,
  pnl: Amount,
  /** In percent. */
  roiPercent: Amount,
  winRate: Share,
});
export type Leader = v.InferOutput<typeof LeaderSchema>;

/**
 * Of two entries with the same id, the later one wins but takes the place of the first: ada, bob,
 * ada gives the second ada, then bob.
 */
export const LeaderboardSchema = v.looseObject({ traders: listOf(LeaderSchema, ({ profileId }) => profileId) });

export const TraderProfileSchema = v.looseObject({
  ...TraderSchema.entries,
  pnl7d: Amount,
  winRate7d: Share,
  followerCount: Amount,
  tradeCount7d: Amount,
  twitterUrl: detail(v.string()),
});
export type TraderProfile = v.InferOutput<typeof TraderProfileSchema>;

/**
 * Trades are cut to the limit after the invalid ones are dropped, so those use up no places: 1,005
 * trades with 10 invalid ones leave 995.
 */
export const PositionSchema = v.looseObject({
  positionId: v.pipe(Text, v.minLength(1)),
  trader: detail(TraderSchema),
  chain: Text,
  tokenAddress: Text,
  tokenSymbol: LabelSchema,
  tokenName: v.fallback(LabelSchema, ''),
  positionAmount: FigureSchema,
  boughtUsd: Figure,
  soldUsd: Figure,
  realizedPnl: Figure,
  currentValueUSD: Amount,
  marginUsd: Amount,
  pnlPercent: Amount,
  marketCap: Amount,
  perpPositionType: v.nullish(v.picklist(['long', 'short'])),
  perpLeverage: Amount,
  lastTradeAt: Amount,
  trades: v.optional(
    v.pipe(
      usableEntries(TradeStruct),
      v.transform((trades) => trades.slice(0, MOST_TRADES)),
    ),
    [],
  ),
});
export type Position = v.InferOutput<typeof PositionSchema>;

export const PositionsSchema = v.looseObject({ positions: listOf(PositionSchema, ({ positionId }) => positionId) });

export const FollowersSchema = v.looseObject({ followers: listOf(TraderSchema, ({ profileId }) => profileId) });
// Invalid entries are not skipped here: a missing trader would look unfollowed.
export const FollowingSchema = v.looseObject({ following: v.array(TraderSchema) });
export type Following = v.InferOutput<typeof FollowingSchema>;
/**
 * The controller does not use the targets, but an answer without them rejects the call, and the
 * controller then reads the followed traders to see what was stored.
 */
export const FollowResultSchema = v.looseObject({ targets: v.array(v.string()) });

/**
 * The trader is required here, whereas a position is kept without one.
 */
const FeedItemSchema = v.looseObject({
  id: v.pipe(Text, v.minLength(1)),
  positionId: v.optional(Text),
  trader: TraderSchema,
  chain: Text,
  tokenAddress: v.optional(Text, ''),
  tokenSymbol: LabelSchema,
  tokenName: v.fallback(LabelSchema, ''),
  isNewPosition: v.optional(v.boolean(), false),
  trade: TradeStruct,
});
export type FeedItem = v.InferOutput<typeof FeedItemSchema>;

/**
 * `items` has no default, so a page without it is valid and leaves it undefined; users of
 * `FeedPage` must allow for that.
 */
export const FeedSchema = v.looseObject({
  items: v.optional(listOf(FeedItemSchema, ({ id }) => id)),
  pagination: v.optional(v.looseObject({ olderCursor: v.nullish(v.string()) })),
});
export type FeedPage = v.InferOutput<typeof FeedSchema>;
