import { isHex, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

export const HexSchema = v.custom<`0x${string}`>(
  (value) => typeof value === 'string' && value.startsWith('0x'),
  'HexSchema',
);

const texts = v.optional(usableEntries(v.string()), []);
const AddressSchema = v.custom<`0x${string}`>((value) => isHex(value) && value.length === 42);
/** A fraction of the amount. More than a tenth must be a mistake. */
const RateSchema = v.pipe(v.number(), v.minValue(0), v.maxValue(0.1));

export const PredictFeeCollectionSchema = v.object({
  enabled: v.boolean(),
  nembraFee: RateSchema,
  providerFee: RateSchema,
  waiveList: texts,
  collector: AddressSchema,
  executors: v.optional(v.array(AddressSchema), []),
  permit2Enabled: v.optional(v.boolean(), false),
});
export type PredictFeeCollection = v.InferOutput<typeof PredictFeeCollectionSchema>;

export const PredictHiddenMarketsSchema = v.object({
  hidden: usableEntries(v.object({ category: v.string(), marketIds: texts, slugs: texts })),
});

export const PredictMarketHighlightsSchema = v.object({
  highlights: usableEntries(v.object({ category: v.string(), markets: texts, series: texts })),
});

/** Returns the parsed value, else the fallback; throws when there is none. */
export function parse<Value>(schema: v.GenericSchema<unknown, Value>, value: unknown, fallback?: Value): Value {
  try {
    return v.parse(schema, value);
  } catch (error) {
    if (fallback !== undefined) return fallback;
    throw new Error(`Invalid value: ${error instanceof Error ? error.message : error}`);
  }
}

/** The content of a remote flag: the flag itself if it has `enabled`, else its `value`. */
export function unwrapRemoteFeatureFlag(flag: unknown): Record<string, unknown> | undefined {
  if (typeof flag !== 'object' || flag === null) return undefined;
  if ('enabled' in flag) return flag as Record<string, unknown>;
  const value = 'value' in flag ? flag.value : undefined;
  return typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : undefined;
}
