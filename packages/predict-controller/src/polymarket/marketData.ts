/*
 * Reads events, tags, search results and the homepage carousel from Polymarket's public endpoints.
 * Each fetcher builds a query, gets unchecked JSON through requestJson and validates it with a
 * schema, so callers receive typed raw events. The event lists are paged by cursor: a page's
 * `nextCursor` goes back in as `afterCursor`. Two pure helpers reshape results that were already
 * fetched, into filter options or into one merged event.
 */
import { correctedNow } from '@nembra/controller-host';
import { detail, FigureSchema, isObject } from '@nembra/primitives';
import * as v from 'valibot';
import type {
  FilterOptionsParams,
  GetMarketsParams,
  ListMarketsParams,
  MarketListOrder,
  PredictFilterOption,
  SearchMarketsParams,
} from '../types/market';
import { requestJson } from './fetchWithTimeout';
import { getPolymarketEndpoints, log } from './platform';
import { type RawEvent, RawEventSchema, RawEventsSchema, type RawMarket, ShortTextSchema } from './rawEvents';

/** The queries for tournaments that have a tab while they last. */
export const PREDICT_WIMBLEDON_DEFAULT_QUERY_PARAMS =
  'active=true&archived=false&closed=false&tag_slug=wimbledon&order=volume24hr&ascending=false';

/** A custom query for these categories replaces their own. */
const CUSTOM_QUERY_CATEGORIES = new Set(['hot']);

/**
 * Spread last over the shared defaults in fetchEventsFromPolymarketApi, so an entry here can
 * override them.
 */
const CATEGORY_PARAMS: Readonly<Record<string, Record<string, string>>> = {
  trending: { order: 'volume24hr' },
  'ending-soon': { order: 'endDate' },
  new: { order: 'startDate', exclude_tag_id: '102169' },
  sports: { tag_slug: 'sports', order: 'volume24hr' },
  crypto: { tag_slug: 'crypto', order: 'volume24hr' },
  politics: { tag_slug: 'politics', order: 'volume24hr' },
  hot: { order: 'volume24hr' },
};

export type EventPage = { events: RawEvent[]; nextCursor: string | null };

const KeysetSchema = v.object({ events: RawEventsSchema, next_cursor: detail(v.string()) });

/** A malformed event is dropped alone. */
export async function fetchKeysetEvents(url: string, failure: string, malformed: string): Promise<EventPage> {
  // A failed request rejects with `failure`, while a body of the wrong shape rejects with
  // `malformed`.
  const page = v.safeParse(KeysetSchema, await requestJson(url, failure));
  if (!page.success) throw new Error(malformed);
  // An empty cursor becomes null, so callers have one value to test for the last page.
  return { events: page.output.events, nextCursor: page.output.next_cursor || null };
}

const keysetUrl = (query: string) => `${getPolymarketEndpoints().GAMMA_API_ENDPOINT}/events/keyset?${query}`;

/**
 * The custom part is joined as raw text. It must already be encoded, and a name that is also in
 * `query` appears twice instead of being replaced.
 */
const appendCustomQueryParams = (query: URLSearchParams, custom: string | undefined) =>
  custom ? `${query}&${custom}` : `${query}`;

/**
 * Three cases decide the filters. The category "wimbledon" uses the custom query or its default,
 * "hot" with a custom query uses that alone, and the others use their own parameters with any
 * custom query added behind them.
 */
export async function fetchEventsFromPolymarketApi({
  category = 'trending',
  limit = 20,
  afterCursor,
  customQueryParams,
}: GetMarketsParams): Promise<EventPage & { category: string }> {
  // Logs whether there is a cursor, not the cursor itself.
  log('Getting markets via Polymarket API for category:', { category, limit, hasAfterCursor: Boolean(afterCursor) });
  const query = new URLSearchParams({ limit: String(limit), ...(afterCursor && { after_cursor: afterCursor }) });
  let custom = customQueryParams;
  // Handled before the table lookup, because this category has no entry there and would be refused
  // as unknown.
  if (category === 'wimbledon') {
    custom ||= PREDICT_WIMBLEDON_DEFAULT_QUERY_PARAMS;
  } else if (!customQueryParams || !CUSTOM_QUERY_CATEGORIES.has(category)) {
    // An own-property check, so that a name such as "toString" is refused and not found on the
    // prototype.
    if (!Object.hasOwn(CATEGORY_PARAMS, category)) throw new Error(`There is no category ${category}`);
    const params = {
      active: 'true',
      archived: 'false',
      closed: 'false',
      ascending: String(category === 'ending-soon'),
      liquidity_min: '10000',
      volume_min: '10000',
      ...CATEGORY_PARAMS[category],
    };
    // Uses `set`, which leaves `limit` and `after_cursor` in place. For "ending-soon" the result
    // includes order=endDate and ascending=true, so the nearest end comes first.
    for (const [name, value] of Object.entries(params)) query.set(name, value);
  }
  const url = keysetUrl(appendCustomQueryParams(query, custom));
  const page = await fetchKeysetEvents(url, 'Failed to get markets', 'Malformed keyset events response');
  return { ...page, category };
}

/**
 * Pairs a list order with the venue's field and direction. "newest" and "upcoming" sort by the
 * same field and differ in direction alone.
 */
const LIST_ORDERS: Readonly<Record<MarketListOrder, [order: string, ascending: boolean]>> = {
  liquidity: ['liquidity', false],
  volume: ['volume', false],
  volume24hr: ['volume24hr', false],
  ending_soon: ['endDate', true],
  newest: ['startDate', false],
  upcoming: ['startDate', true],
  start_time: ['startTime', true],
};

function applyOrderQueryParams(query: URLSearchParams, order: MarketListOrder = 'volume24hr'): void {
  // An order that is not in the table falls back to volume24hr, as a missing one does, and does
  // not throw.
  const [field, ascending] = Object.hasOwn(LIST_ORDERS, order) ? LIST_ORDERS[order] : LIST_ORDERS.volume24hr;
  query.set('order', field);
  query.set('ascending', String(ascending));
}

/**
 * Builds the query in layers: paging, status, tags, start time and order, then the caller's
 * `queryParams`, which override what came before.
 */
export async function fetchMarketsFromPolymarketApi(params: ListMarketsParams): Promise<EventPage> {
  const { tagSlugs = [], excludedTags = [], status, order, startTimeMinMinutesAgo, limit = 20, afterCursor } = params;
  const query = new URLSearchParams({ limit: String(limit) });
  if (afterCursor) query.set('after_cursor', afterCursor);
  // Without a status none of the three flags is sent. With one, `active` is true even for closed
  // markets, and `closed` alone tells them apart.
  if (status) {
    query.set('active', 'true');
    query.set('archived', 'false');
    query.set('closed', String(status === 'closed'));
  }
  // Appended, not set, so that several tags become repeated parameters.
  for (const slug of tagSlugs) query.append('tag_slug', slug);
  for (const id of excludedTags) query.append('exclude_tag_id', id);
  // Compared with undefined because 0 is meaningful: it asks for start times from now on. A value
  // of 60 gives a minimum of one hour ago.
  if (startTimeMinMinutesAgo !== undefined) {
    query.set('start_time_min', new Date(correctedNow() - startTimeMinMinutesAgo * 60_000).toISOString());
  }
  applyOrderQueryParams(query, order);
  for (const [name, value] of Object.entries(params.queryParams ?? {})) {
    // Deleting first makes the caller's value a replacement. With tagSlugs ["a"] and queryParams {
    // tag_slug: ["b", "c"] }, the query holds b and c but not a.
    query.delete(name);
    for (const one of [value].flat()) query.append(name, String(one));
  }
  log('Listing markets via Polymarket API:', String(query));
  return fetchKeysetEvents(keysetUrl(String(query)), 'Failed to list markets', 'Malformed keyset markets response');
}

const RelatedTagSchema = v.object({
  slug: detail(v.pipe(v.string(), v.maxLength(100))),
  label: detail(ShortTextSchema),
  activeEventsCount: detail(v.number()),
});
export type RelatedTag = v.InferOutput<typeof RelatedTagSchema>;

export async function fetchRelatedTagsFromPolymarketApi(tagSlug: string): Promise<RelatedTag[]> {
  const { GAMMA_API_ENDPOINT } = getPolymarketEndpoints();
  const path = `/tags/slug/${encodeURIComponent(tagSlug)}/related-tags/tags?omit_empty=true&status=active`;
  const url = GAMMA_API_ENDPOINT + path;
  log('Fetching related tags via Polymarket API:', url);
  const tags = await requestJson(url, 'Failed to fetch related tags');
  if (!Array.isArray(tags)) throw new Error('Malformed related-tags response');
  // A tag that fails the schema is dropped without failing the list. The second pass is there for
  // its output, which keeps just the fields of the schema.
  return tags.filter((tag) => v.is(RelatedTagSchema, tag)).map((tag) => v.parse(RelatedTagSchema, tag));
}

/**
 * Turns tags into filter options in their given order. Blank slugs, tags with zero active events
 * and ids already taken are skipped without using up the limit: with a limit of 2, the slugs
 * "nba", " nba " and "nfl" give nba and nfl.
 */
export function normalizeRelatedTagsToFilterOptions(
  tags: readonly RelatedTag[],
  { source, baseParams, limit, existingIds = [] }: FilterOptionsParams & { existingIds?: string[] },
): PredictFilterOption[] {
  const taken = new Set(existingIds);
  // A cursor belongs to the list it came from, so it must not carry over to a list with another
  // tag.
  const { afterCursor: _, ...base } = baseParams ?? {};
  const options: PredictFilterOption[] = [];
  for (const { slug = '', label = '', activeEventsCount } of tags) {
    if (limit !== undefined && options.length >= limit) break;
    const id = slug.trim();
    // Only an exact 0 hides a tag; one with no count is kept.
    if (activeEventsCount === 0 || !id || taken.has(id)) continue;
    taken.add(id);
    // `base` may override the order and status, but `tagSlugs` comes last, so an option always
    // filters by its own tag.
    const params: ListMarketsParams = { order: 'volume24hr', status: 'open', ...base, tagSlugs: [id] };
    options.push({ id, label: label.trim() || id, source, params });
  }
  return options;
}

/**
 * Events that fail as a whole become an empty list, so the search still resolves.
 */
const SearchSchema = v.object({
  events: v.fallback(RawEventsSchema, []),
  pagination: detail(v.object({ totalResults: detail(FigureSchema) })),
});

export async function searchEventsFromPolymarketApi({ q, limit = 20, page = 1 }: SearchMarketsParams) {
  // The search text stays out of the log, which records just whether there was one.
  log('Searching markets via Polymarket API:', { hasQuery: Boolean(q), limit, page });
  const query = new URLSearchParams({
    q,
    type: 'events',
    events_status: 'active',
    sort: 'volume_24hr',
    presets: 'EventsTitle',
    limit_per_type: String(limit),
    page: String(page),
  });
  const url = `${getPolymarketEndpoints().GAMMA_API_ENDPOINT}/public-search?${query}`;
  const { events, pagination } = v.parse(SearchSchema, await requestJson(url, 'Failed to search markets'));
  return { events, totalResults: pagination?.totalResults ?? 0 };
}

const LISTS = ['outcomes', 'outcomePrices', 'clobTokenIds'] as const;

/** Here the lists of a market are arrays; everywhere else they are JSON text. */
export async function fetchCarouselFromPolymarketApi(): Promise<{ event: RawEvent }[]> {
  const { HOMEPAGE_CAROUSEL_ENDPOINT } = getPolymarketEndpoints();
  log('Fetching carousel data from:', HOMEPAGE_CAROUSEL_ENDPOINT);
  const answer = await requestJson(HOMEPAGE_CAROUSEL_ENDPOINT, 'Failed to fetch carousel data');
  // An answer that is not an array gives an empty carousel, while a failed request still rejects.
  const items = Array.isArray(answer) ? answer : [];
  log('Carousel data received:', items.length, 'items');
  // An item whose event fails the schema is left out, and the rest keep their order.
  return items.flatMap((item) => {
    const event = v.safeParse(RawEventSchema, isObject(item) ? withTextLists(item.event) : undefined);
    return event.success ? [{ event: event.output }] : [];
  });
}

/**
 * Makes carousel events fit the schema shared with the other endpoints: the list ["Yes","No"]
 * becomes the text '["Yes","No"]'. Values that are not arrays pass through for the schema to
 * judge, and the input is copied, not changed.
 */
function withTextLists(event: unknown): unknown {
  if (!isObject(event) || !Array.isArray(event.markets)) return event;
  const toText = (value: unknown) => (Array.isArray(value) ? JSON.stringify(value) : value);
  const markets = event.markets.map((market) =>
    isObject(market) ? { ...market, ...Object.fromEntries(LISTS.map((name) => [name, toText(market[name])])) } : market,
  );
  return { ...event, markets };
}

/**
 * Despite its name, `marketId` is the id of an event, and the path and the comparison below both
 * use it so.
 */
export async function getMarketDetailsFromGammaApi({ marketId }: { marketId: string }): Promise<RawEvent> {
  const url = `${getPolymarketEndpoints().GAMMA_API_ENDPOINT}/events/${encodeURIComponent(marketId)}`;
  const event = v.safeParse(RawEventSchema, await requestJson(url, 'Failed to get market details'));
  // Another market must not be cached or shown under this id.
  if (!event.success || event.output.id !== marketId) throw new Error('Failed to parse market details');
  return event.output;
}

export async function fetchChildEventsFromGammaApi({ parentEventId }: { parentEventId: string }): Promise<RawEvent[]> {
  const query = new URLSearchParams({ parent_event_id: parentEventId, include_children: 'true', limit: '100' });
  const malformed = 'Malformed keyset child events response';
  // Reads a single page of up to 100 events; the cursor is not followed.
  return (await fetchKeysetEvents(keysetUrl(String(query)), 'Failed to fetch child events', malformed)).events;
}

/** Merges related events into one event with all their markets. */
export function mergeChildEventsIntoParent(events: readonly RawEvent[]): RawEvent {
  // The parent is the first event without a parent of its own, or the first in the list if all
  // have one.
  const parent = events.find(({ parentEventId }) => !parentEventId) ?? events[0];
  if (!parent) throw new Error('No events to merge');
  if (events.length === 1) return parent;
  // Excluded by identity, not by id. A parent with 2 markets and children with 3 and 1 give 6, the
  // parent's first.
  const others: RawMarket[] = events.filter((event) => event !== parent).flatMap(({ markets }) => markets);
  return { ...parent, markets: [...parent.markets, ...others] };
}
