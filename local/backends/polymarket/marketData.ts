/*
 * Answers queries about events, tags and teams from the venue's current state, and changes nothing
 * in it. The keyset list runs in a fixed order: filter, sort, find the cursor's place, cut out a
 * page, and only then describe the events for the client. Filters and sort keys work on the
 * venue's own events, not on the described ones. Malformed numbers, times, sort fields and cursors
 * raise a `RequestError`, while a single event that is not found gives `notFound`.
 */
import { RequestError } from '../../http';
import { notFound, type Respond } from '../backend';
import { endpoints } from '../route';
import { describeEvent, describeTag, type GammaEvent, liquidityOf } from './describeEvent';
import { listTeams } from './leagues';
import { isClosed, type Venue, type VenueEvent } from './Venue';

/**
 * The keys are the accepted values of `order`; `sortEvents` refuses others. Both volume keys read
 * the same figure and so give the same order.
 */
const SORTS: Record<string, (event: VenueEvent) => number> = {
  volume24hr: ({ volume }) => volume,
  volume: ({ volume }) => volume,
  liquidity: liquidityOf,
  endDate: ({ endsAt }) => endsAt,
  startDate: ({ startedAt }) => startedAt,
  // Infinity marks a missing start, which `sortEvents` recognises as not finite and puts at the
  // end.
  startTime: ({ beginsAt }) => beginsAt ?? Number.POSITIVE_INFINITY,
};

const MOST_EVENTS = 500;

/**
 * `next_cursor` is left out on the last page, which is how a client knows to stop.
 */
export type KeysetPage = { events: GammaEvent[]; next_cursor?: string };

/** The market-data service, below /gamma. */
export function createMarketData(venue: Venue, picturesUrl: string): Respond {
  const describe = (event: VenueEvent) => describeEvent(event, picturesUrl);

  return endpoints({
    'GET /events/keyset': ({ search }) => {
      // The default is 20 events, and larger requests are cut to the maximum without an error.
      const limit = Math.min(readNumber(search, 'limit') ?? 20, MOST_EVENTS);
      const found = sortEvents(filterEvents(venue.list(), search), search);
      const after = search.get('after_cursor');
      // The cursor holds the id of the last event sent, not an offset, so the page starts right
      // behind that event even if others were added before it. With the event at index 8, the page
      // starts at 9. An unknown id gives -1 + 1 = 0, which the next line tells apart from a first
      // page by checking `after`.
      const from = after ? found.findIndex(({ id }) => id === readCursor(after)) + 1 : 0;
      if (after && from === 0) throw new RequestError(400, 'invalid cursor');
      const events = found.slice(from, from + limit);
      const body: KeysetPage = { events: events.map(describe) };
      // With 23 events and a limit of 9, pages start at 0, 9 and 18. The third reaches 27, which
      // is not below 23, so it gets no cursor.
      if (from + limit < found.length) body.next_cursor = writeCursor(events.at(-1)!.id);
      return { body };
    },
    'GET /events/slug/:slug': ({ values: [slug] }) => {
      const event = venue.list().find((one) => one.slug === slug);
      return event ? { body: describe(event) } : notFound;
    },
    'GET /events/:id': ({ values: [id = ''] }) => {
      const event = venue.find(id);
      return event ? { body: describe(event) } : notFound;
    },
    'GET /public-search': ({ query }) => {
      // Splitting an empty query leaves an empty string, which `filter(Boolean)` drops. A blank
      // search thus has no words and finds nothing.
      const words = (query.q ?? '').toLowerCase().split(/\s+/).filter(Boolean);
      const limit = Number(query.limit_per_type ?? 20);
      const page = Number(query.page ?? 1);
      const found = venue
        .list()
        .filter((event) => !event.parentId && (query.events_status !== 'active' || !isClosed(event)))
        .filter(({ title, tags, markets }) => {
          // Title, tags and market labels form one text, so the words of a query may match in
          // different places and also inside longer words.
          const text = [title, ...tags, ...markets.map(({ seed }) => seed.label)].join(' ').toLowerCase();
          return words.length > 0 && words.every((word) => text.includes(word));
        })
        .sort((one, other) => other.volume - one.volume);
      // Pages count from 1: page 2 with a limit of 20 starts at index 20.
      const from = (page - 1) * limit;
      return {
        body: {
          events: found.slice(from, from + limit).map(describe),
          pagination: { hasMore: from + limit < found.length, totalResults: found.length },
        },
      };
    },
    /** The tags that open events have together with this one; "all" returns every tag. */
    'GET /tags/slug/:slug/related-tags/tags': ({ values: [slug] }) => {
      const counts = new Map<string, number>();
      for (const event of venue.list()) {
        // Child events are left out, so a game with several child events adds to a tag's count
        // once.
        if (isClosed(event) || event.parentId || (slug !== 'all' && !event.tags.includes(slug!))) continue;
        for (const tag of event.tags) if (tag !== slug) counts.set(tag, (counts.get(tag) ?? 0) + 1);
      }
      counts.delete('hide-from-new');
      // The most frequent tags come first. The sort is stable, so tags with equal counts stay in
      // the order in which they were first met.
      const tags = [...counts].sort(([, one], [, other]) => other - one);
      return { body: tags.map(([tag, activeEventsCount]) => ({ ...describeTag(tag), activeEventsCount })) };
    },
    'GET /teams': ({ search }) => {
      const [ofLeagues, abbreviations] = [search.getAll('league'), search.getAll('abbreviation')];
      // An absent parameter accepts every value. Repeated values are alternatives, but league and
      // abbreviation must both fit.
      const isWanted = (wanted: string[], value: string) => wanted.length === 0 || wanted.includes(value);
      return {
        body: listTeams(picturesUrl).filter(
          ({ league, abbreviation }) => isWanted(ofLeagues, league) && isWanted(abbreviations, abbreviation),
        ),
      };
    },
  });
}

/**
 * Turns each parameter present into a condition, and keeps the events that meet all of them in
 * their original order. Repeated values of `id`, `slug`, `tag_id` and `series_id` are
 * alternatives, whereas repeated `tag_slug` values must all be on the event. Child events are
 * hidden by default, unless the query names ids, slugs or a parent, or asks for children.
 */
function filterEvents(events: VenueEvent[], search: URLSearchParams): VenueEvent[] {
  const ids = search.getAll('id');
  const slugs = search.getAll('slug');
  const parent = search.get('parent_event_id');
  const tagSlugs = search.getAll('tag_slug');
  const tagIds = search.getAll('tag_id');
  const withoutTagIds = search.getAll('exclude_tag_id');
  const seriesIds = search.getAll('series_id');
  const withChildren = search.get('include_children') === 'true';

  const wants: ((event: VenueEvent) => boolean)[] = [];
  if (ids.length > 0) wants.push(({ id }) => ids.includes(id));
  if (slugs.length > 0) wants.push(({ slug }) => slugs.includes(slug));
  // The list includes the parent itself.
  if (parent) wants.push(({ id, parentId }) => parentId === parent || (withChildren && id === parent));
  else if (!withChildren && ids.length + slugs.length === 0) wants.push(({ parentId }) => !parentId);
  if (tagSlugs.length > 0) wants.push(({ tags }) => tagSlugs.every((slug) => tags.includes(slug)));
  // Events hold tags as slugs, so each one goes through `describeTag` to get the id that the query
  // uses.
  const hasTagId = ({ tags }: VenueEvent, wanted: string[]) => tags.some((tag) => wanted.includes(describeTag(tag).id));
  if (tagIds.length > 0) wants.push((event) => hasTagId(event, tagIds));
  if (withoutTagIds.length > 0) wants.push((event) => !hasTagId(event, withoutTagIds));
  if (seriesIds.length > 0) wants.push(({ series }) => series !== undefined && seriesIds.includes(series.id));

  // With these constants `active=false` and `archived=true` match no event. Events without a game
  // count as neither live nor ended, so `live=false` keeps them.
  const flags: Record<string, (event: VenueEvent) => boolean> = {
    active: () => true,
    archived: () => false,
    closed: isClosed,
    live: ({ game }) => game?.state.live ?? false,
    ended: ({ game }) => game?.state.ended ?? false,
  };
  for (const [name, read] of Object.entries(flags)) {
    const wanted = search.get(name);
    // Any text other than "true" asks for false; only an absent or empty parameter leaves the flag
    // out of account.
    if (wanted) wants.push((event) => read(event) === (wanted === 'true'));
  }

  // The volume bounds apply to four times the stored volume: a stored 2,500 just meets
  // `volume_min=10000`. Sorting uses the stored figure, which gives the same order.
  const figures = { liquidity: liquidityOf, volume: ({ volume }: VenueEvent) => volume * 4 };
  for (const [name, read] of Object.entries(figures)) {
    const [least, most] = [readNumber(search, `${name}_min`), readNumber(search, `${name}_max`)];
    // Bounds are inclusive. The comparison with `undefined` matters, because 0 is a valid bound
    // that a plain truth test would drop.
    if (least !== undefined) wants.push((event) => read(event) >= least);
    if (most !== undefined) wants.push((event) => read(event) <= most);
  }
  const times = {
    start_date: ({ startedAt }: VenueEvent) => startedAt,
    end_date: ({ endsAt }: VenueEvent) => endsAt,
    // Every comparison with NaN is false, so an event without a start time drops out as soon as
    // either bound is given.
    start_time: ({ beginsAt }: VenueEvent) => beginsAt ?? Number.NaN,
  };
  for (const [name, read] of Object.entries(times)) {
    const [first, last] = [readTime(search, `${name}_min`), readTime(search, `${name}_max`)];
    if (first !== undefined) wants.push((event) => read(event) >= first);
    if (last !== undefined) wants.push((event) => read(event) <= last);
  }
  return events.filter((event) => wants.every((isWanted) => isWanted(event)));
}

function sortEvents(events: VenueEvent[], search: URLSearchParams): VenueEvent[] {
  const order = search.get('order');
  if (!order) return events;
  // `hasOwn` keeps inherited names such as "constructor" from passing as sort fields.
  const read = Object.hasOwn(SORTS, order) ? SORTS[order] : undefined;
  if (!read) throw new RequestError(422, `order fields are not valid: ${order}`);
  // Descending is the default. The sign is applied to the values: volumes 5 and 9 become -5 and
  // -9, so the ascending comparison puts 9 first.
  const direction = search.get('ascending') === 'true' ? 1 : -1;
  // Events without a value come last in both directions.
  const value = (event: VenueEvent) => (Number.isFinite(read(event)) ? read(event) * direction : Number.MAX_VALUE);
  // Sorts a copy, since `sort` works in place and would reorder the caller's array.
  return [...events].sort((one, other) => value(one) - value(other));
}

/**
 * An absent or empty parameter gives `undefined`, while "0" gives 0. Text that is no finite
 * number, "Infinity" included, is refused with 422.
 */
function readNumber(search: URLSearchParams, name: string): number | undefined {
  const text = search.get(name);
  if (!text) return undefined;
  const value = Number(text);
  if (!Number.isFinite(value)) throw new RequestError(422, `${name} is no number`);
  return value;
}

/**
 * Returns milliseconds since 1970, or `undefined` for an absent or empty parameter.
 */
function readTime(search: URLSearchParams, name: string): number | undefined {
  const text = search.get(name);
  if (!text) return undefined;
  const time = Date.parse(text);
  if (Number.isNaN(time)) throw new RequestError(422, `${name} is no time`);
  return time;
}

/**
 * The base64url alphabet needs no escaping in a query, so clients can append the cursor as it is.
 */
const writeCursor = (id: string) => Buffer.from(`after:${id}`).toString('base64url');
const readCursor = (cursor: string) =>
  Buffer.from(cursor, 'base64url')
    .toString()
    .replace(/^after:/, '');
