/*
 * Defines the feeds and finds them by id. Most are fixed objects built once from a tag, while
 * sports is looked up through a selector, because a remote flag can replace its tabs. Callers get
 * undefined for an unknown id and choose their own fallback.
 */
import {
  type ListMarketsParams,
  PredictSportsFeedSchema,
  parse,
  unwrapRemoteFeatureFlag,
} from '@nembra/predict-controller';
import { createSelector } from 'reselect';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import { createPredictSportsFeedConfig } from './sportsFeed';
import type { PredictFeedConfig, PredictFeedFilter } from './types';

const DYNAMIC_FILTERS = 8;
const header = { showBackButton: true, showSearchButton: true };

/** A feed with one list: the markets of a tag, or of its subtags. */
function feedOfTag(id: string, titleKey: string, tagSlug?: string): PredictFeedConfig {
  // Without a tag slug, as for trending, the tagSlugs entry is left out and the list spans all
  // tags. The same parameters are the base for the dynamic filters.
  const params: ListMarketsParams = {
    ...(tagSlug && { tagSlugs: [tagSlug] }),
    order: 'volume24hr',
    status: 'open',
    limit: 20,
  };
  const dynamic = { source: 'related-tags', baseTagSlug: tagSlug, limit: DYNAMIC_FILTERS, baseParams: params };
  const all: PredictFeedFilter = { id: 'all', titleKey: 'predict.feed.all', params };
  return {
    id,
    titleKey,
    header,
    tabs: [{ id: 'all', titleKey, defaultFilterId: all.id, filters: { static: [all], dynamic } }],
  };
}

/**
 * Has one tab and one filter and asks for no dynamic ones, so neither the tab bar nor the chips
 * appear.
 */
const live: PredictFeedConfig = {
  id: 'live',
  titleKey: 'predict.home.live_now',
  header,
  tabs: [
    {
      id: 'all',
      titleKey: 'predict.home.live_now',
      filters: {
        static: [
          {
            id: 'all',
            titleKey: 'predict.feed.all',
            params: { order: 'volume24hr', status: 'open', queryParams: { live: true, ended: false } },
          },
        ],
      },
    },
  ],
};

/** All feeds by id. */
export const PREDICT_FEED_REGISTRY = {
  live,
  trending: feedOfTag('trending', 'predict.category.trending'),
  politics: feedOfTag('politics', 'predict.category.politics', 'politics'),
  sports: createPredictSportsFeedConfig(),
  crypto: feedOfTag('crypto', 'predict.category.crypto', 'crypto'),
} satisfies Record<string, PredictFeedConfig>;

export type PredictFeedId = keyof typeof PREDICT_FEED_REGISTRY;

/**
 * Checks own properties only, so an inherited name such as 'toString' is not taken for a feed.
 */
export const isPredictFeedId = (id: unknown): id is PredictFeedId =>
  typeof id === 'string' && Object.hasOwn(PREDICT_FEED_REGISTRY, id);

/** The sports feed is configured by a remote flag. */
const selectSportsFeed = createSelector([selectRemoteFeatureFlags], ({ predictSportsFeed }) => {
  // Falls back to the raw value when unwrapping gives nothing. Reselect then keeps the resulting
  // config until the flags change, which keeps the tab objects stable for the memos that depend on
  // them.
  const flag = unwrapRemoteFeatureFlag(predictSportsFeed) ?? predictSportsFeed;
  return flag === undefined
    ? PREDICT_FEED_REGISTRY.sports
    : createPredictSportsFeedConfig(parse(PredictSportsFeedSchema, flag, { tabs: [] }));
});

export const selectPredictFeed = (state: Parameters<typeof selectSportsFeed>[0], id: string) => {
  if (id === 'sports') return selectSportsFeed(state);
  return isPredictFeedId(id) ? PREDICT_FEED_REGISTRY[id] : undefined;
};

/** The filter that is selected when a feed opens. */
export function resolvePredictFeedDefaultFilter(feedId: string): PredictFeedFilter | undefined {
  const [tab] = isPredictFeedId(feedId) ? PREDICT_FEED_REGISTRY[feedId].tabs : [];
  // The live tab names no default filter, so its first static filter is returned.
  return tab?.filters.static.find(({ id }) => id === tab.defaultFilterId) ?? tab?.filters.static[0];
}
