import {
  CountSchema,
  cleanLabel,
  DecimalsSchema,
  detail,
  FigureSchema,
  LabelSchema,
  PriceSchema,
  TimeMsSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { MARKET_CATEGORIES } from '../constants/perpsConfig';
import type { PerpsMarketCategory } from '../types/records';

export const DEX_NAME = /^[a-z0-9][a-z0-9-]{0,31}$/;

const LONGEST_DESCRIPTION = 2_000;
/** A description has several sentences, so it may be longer than a name. */
const DescriptionSchema = v.pipe(
  v.string(),
  v.transform((text) => cleanLabel(text, LONGEST_DESCRIPTION)),
  v.nonEmpty(),
);
const TextsSchema = usableEntries(LabelSchema);
const DateSchema = v.union([TimeMsSchema, v.string()]);
const CategorySchema = v.picklist(MARKET_CATEGORIES);
/** For optional fields: an invalid value becomes null, so that the market can still be traded. */
const orNull = <Value>(schema: v.GenericSchema<unknown, Value>) => v.fallback(v.nullable(schema), null);

/** The back end may use categories that this version does not know. */
export const isMarketCategory = (category: string | null): category is PerpsMarketCategory =>
  v.is(CategorySchema, category);

/** A market's description without prices, from /v1/perpetuals. */
export const TerminalListItemSchema = v.object({
  symbol: LabelSchema,
  name: detail(LabelSchema),
  description: detail(DescriptionSchema),
  keywords: detail(TextsSchema),
  tags: detail(TextsSchema),
  categories: detail(TextsSchema),
  marketType: detail(CategorySchema),
  listedAt: detail(DateSchema),
  szDecimals: detail(DecimalsSchema),
  maxLeverage: detail(CountSchema),
  marginTableId: detail(CountSchema),
  onlyIsolated: detail(v.boolean()),
  isDelisted: detail(v.boolean()),
  minimumOrderSize: detail(PriceSchema),
});
export type TerminalListItem = v.InferOutput<typeof TerminalListItemSchema>;

/** The back end may write a figure as a number or as a string. */
const readable = (schema: v.GenericSchema<number>) =>
  v.pipe(v.union([v.number(), v.pipe(v.string(), v.nonEmpty(), v.transform(Number))]), schema);

/** A market with its prices, from /v2/perpetuals. */
export const TerminalSnapshotItemSchema = v.object({
  symbol: LabelSchema,
  name: orNull(LabelSchema),
  description: orNull(DescriptionSchema),
  maxLeverage: CountSchema,
  markPrice: readable(PriceSchema),
  change24h: readable(FigureSchema),
  changePercent24h: readable(FigureSchema),
  volume24h: readable(FigureSchema),
  openInterest: readable(FigureSchema),
  funding: readable(FigureSchema),
  /** "main" or the name of a HIP-3 DEX. */
  dex: v.pipe(v.string(), v.regex(DEX_NAME)),
  category: orNull(LabelSchema),
  keywords: detail(TextsSchema),
  tags: detail(TextsSchema),
  listedAt: orNull(TimeMsSchema),
  trend: v.optional(v.unknown()),
});
export type TerminalSnapshotItem = v.InferOutput<typeof TerminalSnapshotItemSchema>;

/** The prices are valid for `ttlMs` after `generatedAt`, by the back end's clock. */
export const TerminalSnapshotSchema = v.object({
  network: v.picklist(['mainnet', 'testnet']),
  generatedAt: TimeMsSchema,
  ttlMs: CountSchema,
  markets: usableEntries(TerminalSnapshotItemSchema),
});
export type TerminalSnapshot = v.InferOutput<typeof TerminalSnapshotSchema>;

/** The report of an opened or closed position, sent to /api/v1/orders. */
export const PerpsOrderReportSchema = v.strictObject({
  action: v.picklist(['open', 'close']),
  symbol: v.string(),
  slPrice: v.optional(v.number()),
  tpPrice: v.optional(v.number()),
  isTestnet: v.boolean(),
});
export type PerpsOrderReport = v.InferOutput<typeof PerpsOrderReportSchema>;
