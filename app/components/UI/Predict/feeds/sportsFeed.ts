/*
 * Turns a description of sports tabs and chips, built in or from a remote flag, into a feed
 * config. Each tab yields base parameters, and each of its chips narrows them into a filter,
 * either for the games of a tag or for everything but games. Chips and tabs that can't form a
 * query are dropped on the way, and if no tab is left the built-in description takes over. Chip
 * overrides are applied last, so they win over what the tab sets.
 */
import type { ListMarketsParams, PredictSportsFeed } from '@nembra/predict-controller';
import type { PredictFeedConfig, PredictFeedFilter, PredictFeedTab } from './types';

type SportsTab = PredictSportsFeed['tabs'][number];
type SportsChip = SportsTab['chips'][number];

/** The venue's tag for all games. */
export const PREDICT_POLYMARKET_GAMES_TAG_ID = '100639';
/** Games stay in the list for this long after their start. */
const STARTED_MINUTES_AGO = 180;

/**
 * The id doubles as the tag slug unless one is given: 'nfl' looks for the tag 'nfl', but 'fifwc'
 * looks for 'fifa-world-cup'.
 */
const gamesOf = (id: string, label: string, tagSlug = id): SportsChip => ({ id, label, tagSlug, kind: 'tag' });
const props: SportsChip = { id: 'props', label: 'Props', kind: 'props', order: 'volume24hr' };

/**
 * The props chip goes last, so football has NFL and then Props. As no default is named,
 * createSportsTab selects NFL.
 */
const tabOf = (id: string, label: string, ...chips: SportsChip[]): SportsTab => ({
  id,
  label,
  titleKey: `predict.sports_feed.${id}`,
  chips: [...chips, props],
});

/** Used when no remote flag is set. */
export const DEFAULT_PREDICT_SPORTS_FEED_FLAG: PredictSportsFeed = {
  tabs: [
    tabOf('football', 'Football', gamesOf('nfl', 'NFL')),
    tabOf('basketball', 'Basketball', gamesOf('nba', 'NBA')),
    tabOf(
      'soccer',
      'Soccer',
      gamesOf('epl', 'Premier League'),
      gamesOf('fifwc', 'FIFA World Cup', 'fifa-world-cup'),
      gamesOf('ucl', 'UCL'),
    ),
    tabOf('tennis', 'Tennis', gamesOf('atp', 'ATP'), gamesOf('wta', 'WTA')),
    tabOf(
      'esports',
      'Esports',
      gamesOf('cs2', 'Counter-Strike 2', 'counter-strike-2'),
      gamesOf('lol', 'League of Legends', 'league-of-legends'),
    ),
  ],
};

/** Treats empty parameters as missing. */
const normalizeQueryParams = (params: ListMarketsParams['queryParams']) =>
  params && Object.keys(params).length > 0 ? params : undefined;

/**
 * Returns undefined rather than an empty object, so the caller can leave out queryParams
 * altogether.
 */
function withoutStartTimeMinimum(params: ListMarketsParams['queryParams']): ListMarketsParams['queryParams'] {
  const { start_time_min: _, ...others } = params ?? {};
  return normalizeQueryParams(others);
}

/** Combines the parameters of a filter with those of its tab. */
export function withSportsChipOverrides(
  base: ListMarketsParams,
  chip: SportsChip,
  { applyStartTimeOverride = true }: { applyStartTimeOverride?: boolean } = {},
): ListMarketsParams {
  const { order, startTimeMinMinutesAgo: minutesAgo } = chip;
  const queryParams = normalizeQueryParams(chip.queryParams);
  // Query parameters on the chip replace the whole base, including its tags and status, rather
  // than being merged into it. The chip's order is applied in either case.
  const params: ListMarketsParams = { ...(queryParams ? { queryParams } : base), ...(order && { order }) };
  // Null differs from undefined: it asks for no lower limit on the start time, so both forms of
  // that limit are taken out. Other query parameters stay.
  if (minutesAgo === null) {
    const { startTimeMinMinutesAgo: _, queryParams: own, ...others } = params;
    const rest = withoutStartTimeMinimum(own);
    return { ...others, ...(rest && { queryParams: rest }) };
  }
  // Zero is a valid limit, hence the check against undefined, while NaN and infinity are ignored.
  // Tag filters switch this step off, so of the possible values only null affects them.
  if (applyStartTimeOverride && minutesAgo !== undefined && Number.isFinite(minutesAgo)) {
    params.startTimeMinMinutesAgo = minutesAgo;
  }
  return params;
}

/** The filter for markets that are no games, such as the winner of the season. */
export function createPropsFilter(
  { startTimeMinMinutesAgo: _, ...base }: ListMarketsParams,
  gamesTagId: string,
  chip: SportsChip,
): PredictFeedFilter {
  // Builds a new array because the base is shared by all chips of the tab. For football, the
  // result asks for open markets tagged 'football' without the games tag, and the built-in chip's
  // order turns 'upcoming' into 'volume24hr'.
  const excludedTags = [...(base.excludedTags ?? []), gamesTagId];
  return {
    id: chip.id,
    label: chip.label,
    titleKey: chip.titleKey ?? 'predict.sports_feed.props',
    params: withSportsChipOverrides({ ...base, excludedTags }, chip),
    showLiveFirst: false,
    filterByVolume: Boolean(chip.filterByVolume),
  };
}

/** The filter for the games of a tag. */
export function createTagFilter(
  { startTimeMinMinutesAgo: _, ...base }: ListMarketsParams,
  chip: SportsChip,
): PredictFeedFilter | undefined {
  const slug = chip.tagSlug || chip.id;
  // Query parameters alone are enough, since they replace the base anyway. With neither a slug nor
  // parameters there is nothing to narrow by, so the chip is dropped.
  if (!slug && !normalizeQueryParams(chip.queryParams)) return undefined;
  // The chip's tag takes the place of the tab's: under football, NFL searches for 'nfl' only,
  // ordered by start time.
  const params: ListMarketsParams = { ...base, ...(slug && { tagSlugs: [slug], order: 'start_time' }) };
  return {
    id: chip.id,
    label: chip.label,
    titleKey: chip.titleKey,
    params: withSportsChipOverrides(params, chip, { applyStartTimeOverride: false }),
    showLiveFirst: true,
    filterByVolume: Boolean(chip.filterByVolume),
  };
}

export function createSportsTab(tab: SportsTab, gamesTagId: string): PredictFeedTab | undefined {
  const slug = tab.tagSlug || tab.id;
  if (!slug) return undefined;
  const base: ListMarketsParams = {
    tagSlugs: [slug],
    status: 'open',
    order: 'upcoming',
    startTimeMinMinutesAgo: STARTED_MINUTES_AGO,
  };
  const filters = tab.chips
    .map((chip) => (chip.kind === 'props' ? createPropsFilter(base, gamesTagId, chip) : createTagFilter(base, chip)))
    .filter((filter) => filter !== undefined);
  if (filters.length === 0) return undefined;
  // The named default may be missing or belong to a dropped chip; then the first remaining filter
  // is used. The list is known not to be empty here.
  const wanted = filters.find(({ id }) => id === tab.defaultFilterId) ?? filters[0];
  return {
    id: tab.id,
    titleKey: tab.titleKey,
    label: tab.label,
    defaultFilterId: wanted!.id,
    filters: { static: filters },
  };
}

/** The sports feed as configured by a remote flag. A flag without any usable tab is ignored. */
export function createPredictSportsFeedConfig(
  flag: PredictSportsFeed = DEFAULT_PREDICT_SPORTS_FEED_FLAG,
): PredictFeedConfig {
  const tabs = flag.tabs
    .map((tab) => createSportsTab(tab, PREDICT_POLYMARKET_GAMES_TAG_ID))
    .filter((tab) => tab !== undefined);
  // The comparison with the default flag ends the recursion: without it, a built-in description
  // that gave no tabs would call itself forever.
  if (tabs.length === 0 && flag !== DEFAULT_PREDICT_SPORTS_FEED_FLAG) return createPredictSportsFeedConfig();
  return {
    id: 'sports',
    titleKey: 'predict.category.sports',
    header: { showBackButton: true, showSearchButton: true },
    tabs,
  };
}
