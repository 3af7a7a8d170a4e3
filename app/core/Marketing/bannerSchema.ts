/*
 * Checks banner data at run time and derives the types from the same schemas, so the two cannot
 * drift apart. The properties are not checked one by one with the banner; readProperty does that
 * for a single value when it is needed.
 */
import { detail, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';

const PropertySchema = v.object({ type: v.string(), value: v.union([v.string(), v.boolean(), v.number()]) });
const PropertiesSchema = v.record(v.string(), v.unknown());

/**
 * A missing or malformed isControl or isTestSend becomes false, whereas an empty trackingId makes
 * the banner invalid.
 */
const BannerSchema = v.object({
  placementId: v.string(),
  trackingId: v.pipe(v.string(), v.nonEmpty()),
  isControl: v.fallback(v.boolean(), false),
  isTestSend: v.fallback(v.boolean(), false),
  properties: detail(PropertiesSchema),
});
export const BannersSchema = v.object({ banners: usableEntries(BannerSchema) });

export const readProperty = (value: unknown) => {
  // A value of another shape gives undefined instead of an exception, for example one whose value
  // is null.
  const result = v.safeParse(PropertySchema, value);
  return result.success ? result.output : undefined;
};

/** A banner in the form that the marketing service delivers. Each campaign defines its own properties. */
export type BannerRecord = v.InferOutput<typeof BannerSchema>;
export type BannerProperty = v.InferOutput<typeof PropertySchema>;
