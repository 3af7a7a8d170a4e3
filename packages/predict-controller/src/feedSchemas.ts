import { detail, LabelSchema, usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import type { MarketListOrder } from './types/market';

/** The section of the home screen next to which a banner is shown. */
export const PredictFeedBannerPosition = {
  AfterBalance: 'after-balance',
  AfterFeaturedCarousel: 'after-featured-carousel',
  BeforePortfolio: 'before-portfolio',
  AfterPortfolio: 'after-portfolio',
  AfterLiveNow: 'after-live-now',
  AfterCategories: 'after-categories',
  AfterPopularToday: 'after-popular-today',
  AfterTrending: 'after-trending',
} as const;
export type PredictFeedBannerPosition = (typeof PredictFeedBannerPosition)[keyof typeof PredictFeedBannerPosition];

export const PredictFeedBannerSeverity = {
  Neutral: 'neutral',
  Info: 'info',
  Success: 'success',
  Warning: 'warning',
  Danger: 'danger',
} as const;
export type PredictFeedBannerSeverity = (typeof PredictFeedBannerSeverity)[keyof typeof PredictFeedBannerSeverity];

/** A banner on the home screen, defined by a remote flag. Its link is only followed when it leads to predictions. */
export const PredictFeedBannerSchema = v.object({
  enabled: v.boolean(),
  /** Identifies a banner that the user has dismissed. */
  id: LabelSchema,
  position: v.enum(PredictFeedBannerPosition),
  severity: v.fallback(v.enum(PredictFeedBannerSeverity), PredictFeedBannerSeverity.Neutral),
  title: LabelSchema,
  description: detail(v.pipe(v.string(), v.maxLength(500))),
  link: detail(v.string()),
  linkLabel: detail(LabelSchema),
});
export type PredictFeedBanner = v.InferOutput<typeof PredictFeedBannerSchema>;

export const PredictFeedCarouselSchema = v.object({
  enabled: v.boolean(),
  /** The most cards that are shown. */
  limit: detail(v.pipe(v.number(), v.integer(), v.minValue(1), v.maxValue(50))),
});

export const PredictWimbledonTabSchema = v.object({
  enabled: v.boolean(),
  /** Filters of the venue that replace the tab's own. */
  customQueryParams: detail(v.string()),
});

const ORDERS = [
  'liquidity',
  'volume',
  'volume24hr',
  'ending_soon',
  'newest',
  'upcoming',
  'start_time',
] as const satisfies MarketListOrder[];

/** A filter in a tab of the sports feed. */
export const PredictSportsFeedChipSchema = v.object({
  id: LabelSchema,
  tagSlug: detail(v.string()),
  titleKey: detail(v.string()),
  label: LabelSchema,
  /** "props" shows the markets that are no games. */
  kind: v.optional(v.picklist(['tag', 'props']), 'tag'),
  queryParams: detail(v.record(v.string(), v.union([v.string(), v.number(), v.boolean(), v.array(v.string())]))),
  order: detail(v.picklist(ORDERS)),
  /** Null means any start time. */
  startTimeMinMinutesAgo: detail(v.nullable(v.pipe(v.number(), v.finite()))),
  filterByVolume: detail(v.boolean()),
});

export const PredictSportsFeedTabSchema = v.object({
  id: LabelSchema,
  tagSlug: detail(v.string()),
  titleKey: v.string(),
  label: LabelSchema,
  chips: usableEntries(PredictSportsFeedChipSchema),
  defaultFilterId: detail(v.string()),
});

export const PredictSportsFeedSchema = v.object({ tabs: usableEntries(PredictSportsFeedTabSchema) });
export type PredictSportsFeed = v.InferOutput<typeof PredictSportsFeedSchema>;
