/*
 * Defines which markets have a fixed place on the home screen. The event slots are the single
 * source for both the request and the order of its results, so a change to them affects the two
 * together.
 */
import type { PredictMarketRecord } from '@nembra/predict-controller';
import { BTC_UP_OR_DOWN_5M_SERIES } from '../home/arrange';

export const HOMEPAGE_PREDICT_SERIES_SLOT = { type: 'series', series: BTC_UP_OR_DOWN_5M_SERIES } as const;
export const HOMEPAGE_PREDICT_EVENT_SLOTS = [
  { type: 'event', id: '659518', slug: 'epl-2027-champion-20260701200428749' },
  { type: 'event', id: '478277', slug: 'nba-2027-champion' },
] as const;
/** The markets that are always shown on the home screen. */
export const HOMEPAGE_PREDICT_MARKET_SLOTS = [HOMEPAGE_PREDICT_SERIES_SLOT, ...HOMEPAGE_PREDICT_EVENT_SLOTS] as const;

/**
 * Built once when the module loads. Each slot adds its own id parameter, so the name is repeated:
 * id=659518&id=478277.
 */
export const HOMEPAGE_PREDICT_EVENT_QUERY = [
  'active=true',
  'archived=false',
  'closed=false',
  ...HOMEPAGE_PREDICT_EVENT_SLOTS.map(({ id }) => `id=${id}`),
].join('&');

/** Sorts markets in the order of the slots. */
export const orderHomepagePredictEventMarkets = <Market extends Pick<PredictMarketRecord, 'id' | 'slug'>>(
  markets: readonly Market[],
): Market[] =>
  HOMEPAGE_PREDICT_EVENT_SLOTS.flatMap(({ id, slug }) => {
    // Both id and slug must match. A slot without a match yields an empty array, which flatMap
    // removes, so the result can be shorter than the slots.
    const market = markets.find((one) => one.id === id && one.slug === slug);
    return market ? [market] : [];
  });
