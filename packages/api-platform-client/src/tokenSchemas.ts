import {
  AddressSchema,
  AssetIdSchema,
  CountSchema,
  DecimalsSchema,
  detail,
  FigureSchema,
  isPrice,
  LabelSchema,
  usableEntries,
} from '@nembra/primitives';
import * as v from 'valibot';
import { UNREADABLE_VERDICT } from './unreadableVerdict';

const description = {
  symbol: LabelSchema,
  name: detail(LabelSchema),
  decimals: DecimalsSchema,
  iconUrl: detail(v.pipe(v.string(), v.regex(/^https?:\/\//))),
  aggregators: detail(usableEntries(LabelSchema)),
  occurrences: detail(CountSchema),
};

export const TokenMetadataSchema = v.object({ address: AddressSchema, ...description });
export type TokenMetadata = v.InferOutput<typeof TokenMetadataSchema>;

const HttpsLinkSchema = v.pipe(v.string(), v.maxLength(500), v.regex(/^https:\/\/[^\s/]+\.[^\s]+$/i));

/** The service's security verdict on a token. */
export const TokenSecurityDataSchema = v.object({
  resultType: LabelSchema,
  features: usableEntries(v.object({ featureId: LabelSchema, description: detail(LabelSchema) })),
  /** The contract's own fees on transfers: 0.05 means 5 %. */
  fees: detail(v.object({ buy: detail(FigureSchema), sell: detail(FigureSchema), transfer: detail(FigureSchema) })),
  /** In smallest units. */
  totalSupply: detail(FigureSchema),
  holdersCount: detail(CountSchema),
  /** Links given by the token's issuer, unchecked. */
  links: detail(v.object({ website: detail(HttpsLinkSchema), social: detail(HttpsLinkSchema) })),
});
export type TokenSecurityData = v.InferOutput<typeof TokenSecurityDataSchema>;

const timeText = detail(v.nullable(v.pipe(v.string(), v.maxLength(40))));
const RwaDataSchema = v.object({
  instrumentType: detail(LabelSchema),
  market: detail(v.object({ nextOpen: detail(v.string()), nextClose: detail(v.string()) })),
  nextPause: detail(v.object({ start: timeText, end: timeText })),
});

export const TokenAssetSchema = v.object({
  assetId: AssetIdSchema,
  ...description,
  rwaData: detail(RwaDataSchema),
  // An unreadable verdict must not count as a clean one. A token without a verdict has no `securityData` at all.
  securityData: v.optional(
    v.fallback(v.nullable(TokenSecurityDataSchema), { resultType: UNREADABLE_VERDICT, features: [] }),
  ),
});
export type TokenAsset = v.InferOutput<typeof TokenAssetSchema>;

const isFigureText = (value: unknown): value is string => typeof value === 'string' && /^\s*[+-]?\d/.test(value);
const PriceTextSchema = v.custom<string>((value) => isFigureText(value) && isPrice(Number(value)));
const PercentTextSchema = v.custom<string>((value) => isFigureText(value) && Math.abs(Number(value)) <= 1e9);

/** A trending token. Prices, volume and market value are in dollars. */
export const TrendingTokenSchema = v.object({
  ...TokenAssetSchema.entries,
  price: detail(PriceTextSchema),
  /** The price change over several periods, in percent. */
  priceChangePct: detail(
    v.object({
      m5: detail(PercentTextSchema),
      h1: detail(PercentTextSchema),
      h6: detail(PercentTextSchema),
      h24: detail(PercentTextSchema),
    }),
  ),
  aggregatedUsdVolume: detail(FigureSchema),
  marketCap: detail(FigureSchema),
});
export type TrendingToken = v.InferOutput<typeof TrendingTokenSchema>;
