/*
 * Drops empty tag lists and sorts the others, so that the tags b, a and a, b give one result.
 */
import type { ListMarketsParams } from '@nembra/predict-controller';

/** Converts equivalent parameters to the same query key. */
export function normalizeMarketListParams({
  tagSlugs,
  excludedTags,
  queryParams,
  ...params
}: ListMarketsParams): ListMarketsParams {
  const entries = Object.entries(queryParams ?? {}).map(
    ([name, value]) => [name, Array.isArray(value) ? sorted(value) : value] as const,
  );
  return {
    ...params,
    ...(tagSlugs?.length && { tagSlugs: sorted(tagSlugs) }),
    ...(excludedTags?.length && { excludedTags: sorted(excludedTags) }),
    ...(entries.length > 0 && { queryParams: Object.fromEntries(entries) }),
  };
}

/**
 * Sorts a copy, because sort() would reorder the caller's array in place.
 */
const sorted = (texts: readonly string[]) => [...texts].sort();
