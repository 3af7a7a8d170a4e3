/*
 * Defines which answers of the digest service are accepted, and derives the public types from the
 * same schemas. Small schemas for texts, links and symbols are combined into the two that the
 * service client parses with, so a changed field changes both the check and the type.
 */
import { AssetIdSchema, cleanLabel, detail, LabelSchema, TimeMsSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

/**
 * The limit that `ParagraphSchema` passes to `cleanLabel`. The check for empty text follows the
 * cleaning, so a text with nothing left is refused too.
 */
const LONGEST_TEXT = 2_000;

/** Generated text, without invisible and text-direction characters. */
const ParagraphSchema = v.pipe(
  v.string(),
  v.transform((text) => cleanLabel(text, LONGEST_TEXT)),
  v.nonEmpty(),
);

/** A link that users can open: it must be https. */
const SecureUrlSchema = v.custom<string>((value) => {
  try {
    // `URL` throws on text that it can't parse, such as a relative path; the `catch` makes that a
    // failed check.
    const { protocol, username, password } = new URL(typeof value === 'string' ? value : '');
    // A user name before an `@` can look like the host, so links with credentials are refused.
    return protocol === 'https:' && !username && !password;
  } catch {
    return false;
  }
});

/**
 * The anchors make the pattern cover the whole symbol: `xyz:GOLD` passes, `BTC/USD` fails because
 * of the slash.
 */
const MarketSymbolSchema = v.pipe(v.string(), v.regex(/^[\w:.-]{1,40}$/));

const SourcePostSchema = v.object({
  url: SecureUrlSchema,
  contentSummary: ParagraphSchema,
  author: LabelSchema,
  date: detail(TimeMsSchema),
});

const SourceSchema = v.object({ url: SecureUrlSchema, name: LabelSchema });

const ReportTrendSchema = v.object({
  title: LabelSchema,
  description: ParagraphSchema,
  impact: detail(v.string()),
});

export const MarketInsightsReportSchema = v.object({
  generatedAt: TimeMsSchema,
  headline: ParagraphSchema,
  summary: ParagraphSchema,
  trends: usableEntries(ReportTrendSchema),
  posts: usableEntries(SourcePostSchema),
});

const RelatedAssetSchema = v.object({
  symbol: LabelSchema,
  name: detail(LabelSchema),
  caip19: detail(usableEntries(AssetIdSchema)),
  hlPerpsMarket: detail(usableEntries(MarketSymbolSchema)),
});

/**
 * If either list at the end fails its schema, the fallback makes it empty, so the news item itself
 * stays usable.
 */
const TrendItemSchema = v.object({
  id: v.pipe(v.string(), v.nonEmpty(), v.maxLength(200)),
  title: ParagraphSchema,
  description: ParagraphSchema,
  publishedAt: TimeMsSchema,
  category: detail(LabelSchema),
  impact: detail(v.string()),
  relatedAssets: v.fallback(usableEntries(RelatedAssetSchema), []),
  sources: v.fallback(usableEntries(SourceSchema), []),
});

export const TrendsSchema = v.object({ trends: usableEntries(TrendItemSchema) });

/** A report about an asset's market, with its sources. */
export type MarketInsightsReport = v.InferOutput<typeof MarketInsightsReportSchema>;
/**
 * Output types describe the values after parsing, with texts cleaned and fallbacks filled in.
 */
export type SourcePost = v.InferOutput<typeof SourcePostSchema>;
export type ReportTrend = v.InferOutput<typeof ReportTrendSchema>;
/** A piece of market news. */
export type TrendItem = v.InferOutput<typeof TrendItemSchema>;
export type RelatedAsset = v.InferOutput<typeof RelatedAssetSchema>;
