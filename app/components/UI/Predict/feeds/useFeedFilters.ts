/*
 * Merges a tab's fixed filters with those fetched for its tags, returning the fixed ones alone
 * until the query has data.
 */
import type { FilterOptionsParams } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { predictFilterOptionsOptions } from '../queries/predictQueries';
import type { PredictFeedFilter, PredictFeedTab } from './types';

/**
 * Hooks can't be called conditionally, so a tab without dynamic filters passes this to a disabled
 * query.
 */
const NO_OPTIONS: FilterOptionsParams = { source: 'none' };

/** The filters of a tab: its own, followed by those for the venue's current tags. */
export function useFeedFilters({ filters: { static: own, dynamic } }: PredictFeedTab): PredictFeedFilter[] {
  const { data } = useQuery({ ...predictFilterOptionsOptions(dynamic ?? NO_OPTIONS), enabled: dynamic !== undefined });
  return useMemo(() => {
    // A tab's own filter wins over a fetched one with the same id, such as 'all', because ids
    // serve as chip keys.
    const taken = new Set(own.map(({ id }) => id));
    const found = (data ?? []).filter(({ id }) => !taken.has(id));
    return [...own, ...found.map(({ id, label, params }) => ({ id, label, params, isDynamic: true }))];
  }, [own, data]);
}
