/*
 * Turns answers from Polymarket's HTTP endpoints into market records, price points and quotes.
 * Market reads fetch raw events and send them through one parsing step, which loads sports teams
 * first when they are needed; most of them then lay cached game data over the result. Errors
 * mostly take one of two paths: failLoudly logs, reports and rethrows, and orElse builds on it but
 * ends in a fallback value. The only state an instance declares here is a map of finished crypto
 * periods, while the game and team caches are shared singletons.
 */
import { detail, FigureSchema, isObject, TimeMsSchema } from '@nembra/primitives';
import * as v from 'valibot';
import { POLYMARKET_PROVIDER_ID, PREDICT_CHAIN_ID } from '../constants';
import { ensureError } from '../errors';
import { SERIES_MAX_EVENTS } from '../series/series';
import { GameCache } from '../sports/GameCache';
import { extractNeededTeamsFromEvents, getEventLeague, isLiveSportsEvent } from '../sports/gameParser';
import { getPrimarySportsCardOutcomes } from '../sports/getPrimarySportsCardOutcomes';
import { TeamsCache } from '../sports/TeamsCache';
import { Side } from '../types/account';
import type { TeamLookup } from '../types/game';
import {
  type FilterOptionsParams,
  type GetMarketsParams,
  type ListMarketsParams,
  type MarketPage,
  type MarketSearchResult,
  type MarketSeriesParams,
  type PredictFilterOption,
  type PredictMarketRecord,
  PredictMarketStatus,
  type SearchMarketsParams,
} from '../types/market';
import type {
  CryptoPriceParams,
  CryptoTargetPriceParams,
  PredictPricePoint,
  PriceHistoryParams,
  PriceQuery,
  PricesAnswer,
} from '../types/prices';
import type { PredictMarketProvider } from '../types/provider';
import { fetchWithTimeout, requestJson } from './fetchWithTimeout';
import {
  type EventPage,
  fetchCarouselFromPolymarketApi,
  fetchChildEventsFromGammaApi,
  fetchEventsFromPolymarketApi,
  fetchKeysetEvents,
  fetchMarketsFromPolymarketApi,
  fetchRelatedTagsFromPolymarketApi,
  getMarketDetailsFromGammaApi,
  mergeChildEventsIntoParent,
  normalizeRelatedTagsToFilterOptions,
  searchEventsFromPolymarketApi,
} from './marketData';
import { PolymarketMoney } from './PolymarketMoney';
import { parsePolymarketEvents } from './parseEvents';
import { getPolymarketEndpoints, log, reportFailure } from './platform';
import type { RawEvent } from './rawEvents';

/** How many earlier periods the chart of an "up or down" market shows. */
const EARLIER_STRETCHES = 11;
/** More than any chart has. */
const MOST_POINTS = 10_000;
/**
 * Limit on the map of finished periods, which is emptied as a whole when full. A chart reads 12
 * periods, so 500 entries hold about 41 charts that do not overlap.
 */
const MOST_STRETCHES = 500;

/** Reads the venue's markets, which are not cached. */
export class PolymarketProvider extends PolymarketMoney implements PredictMarketProvider {
  /** The category of markets that were not read by category. */
  static readonly FALLBACK_CATEGORY = 'trending';
  readonly providerId = POLYMARKET_PROVIDER_ID;
  readonly chainId = PREDICT_CHAIN_ID;
  /**
   * Holds only periods for which both an open and a close price came back. A period that is still
   * running is therefore requested again on each read.
   */
  readonly #endedStretches = new Map<string, CryptoPrices>();

  /**
   * Rejects on an empty id, on a failed request and when the parser yields no market. The result
   * carries childMarketIds only when the event is a game whose related events were read and
   * merged.
   */
  async getMarketDetails({ marketId }: { marketId: string }): Promise<PredictMarketRecord> {
    if (!marketId) throw new Error('marketId is required');
    try {
      const { liveSportsLeagues, extendedSportsMarketsLeagues } = this.getFeatureFlags();
      const event = await getMarketDetailsFromGammaApi({ marketId });
      const isGame = isLiveSportsEvent(event, liveSportsLeagues, extendedSportsMarketsLeagues);
      const { resolved, childMarketIds } = isGame
        ? await resolveSportMarketFromPolymarket(event, extendedSportsMarketsLeagues)
        : { resolved: event, childMarketIds: undefined };
      // One event goes in and the first parsed market is taken. For anything but a game, withGames
      // is false, which spares the loading of teams.
      const [market] = await this.#parse([resolved], {
        category: PolymarketProvider.FALLBACK_CATEGORY,
        withGames: isGame,
      });
      if (!market) throw new Error('Failed to parse market details');
      const current = isGame ? GameCache.getInstance().overlayOnMarket(market) : market;
      return childMarketIds ? { ...current, childMarketIds } : current;
    } catch (error) {
      log('Error getting market details via Polymarket API:', error);
      throw error;
    }
  }

  /**
   * A market that fails becomes undefined and is dropped, so one bad id does not lose the others.
   * The result can be shorter than the input and must not be matched to it by index: if the second
   * of three ids fails, the third market sits at index 1. A null list gives an empty result, and a
   * repeated id is read twice.
   */
  async getMarketsByIds(marketIds: string[]): Promise<PredictMarketRecord[]> {
    const found = await Promise.all(
      (marketIds ?? []).map((marketId) =>
        this.getMarketDetails({ marketId }).catch((error) => {
          log(`PolymarketProvider: Failed to fetch market ${marketId}`, error);
          return undefined;
        }),
      ),
    );
    return found.filter((market) => market !== undefined);
  }

  async getMarkets(params: GetMarketsParams): Promise<MarketPage> {
    // The context tells only whether a cursor was passed, not its value.
    const context = { category: params.category, hasAfterCursor: Boolean(params.afterCursor) };
    return failLoudly('getMarkets', 'Error getting markets via Polymarket API:', context, async () => {
      const page = await fetchEventsFromPolymarketApi(params);
      // Markets are labelled with the category the fetched page names, not directly with the one
      // in params.
      const markets = await this.#parseEventsToMarkets(page.events, page.category);
      // The cursor is judged by the raw events, not by the parsed markets, so a page whose events
      // all parse to nothing does not end the paging.
      return { markets, nextCursor: getNextCursor(page, params) };
    });
  }

  async listMarkets(params: ListMarketsParams): Promise<MarketPage> {
    const context = { hasAfterCursor: Boolean(params.afterCursor) };
    return failLoudly('listMarkets', 'Error listing markets via Polymarket API:', context, async () => {
      const page = await fetchMarketsFromPolymarketApi(params);
      const markets = await this.#parseEventsToMarkets(page.events, PolymarketProvider.FALLBACK_CATEGORY);
      return { markets, nextCursor: getNextCursor(page, params) };
    });
  }

  async listFilterOptions(params: FilterOptionsParams): Promise<PredictFilterOption[]> {
    const { source, baseTagSlug: slug = 'all' } = params;
    const text = 'Error listing filter options via Polymarket API:';
    // Normalizing runs inside the callback too, so an error there also ends in an empty list.
    return orElse([], 'listFilterOptions', text, { source, slug }, async () =>
      normalizeRelatedTagsToFilterOptions(await fetchRelatedTagsFromPolymarketApi(slug), params),
    );
  }

  async searchMarkets(params: SearchMarketsParams): Promise<MarketSearchResult> {
    const q = params.q.trim();
    // A query of blanks only is answered without a request.
    if (!q) return { markets: [], totalResults: 0 };
    const text = 'Error searching markets via Polymarket API:';
    return failLoudly('searchMarkets', text, { hasSearchQuery: true }, async () => {
      const { events, totalResults } = await searchEventsFromPolymarketApi({ ...params, q });
      const markets = await this.#parseEventsToMarkets(events, PolymarketProvider.FALLBACK_CATEGORY);
      // Markets without outcomes are dropped here, but totalResults is passed on as it was
      // received, so it can be larger than the number of markets returned.
      return { markets: markets.filter(({ outcomes }) => outcomes.length > 0), totalResults };
    });
  }

  async getMarketSeries(params: MarketSeriesParams): Promise<PredictMarketRecord[]> {
    const { seriesId, endDateMin, endDateMax, limit = SERIES_MAX_EVENTS } = params;
    const text = 'Error fetching series events via Polymarket API:';
    return failLoudly('getMarketSeries', text, { seriesId }, async () => {
      const query = new URLSearchParams({
        series_id: seriesId,
        end_date_min: endDateMin,
        end_date_max: endDateMax,
        limit: String(limit),
        order: 'endDate',
        ascending: 'true',
      });
      const { events } = await fetchKeysetEvents(
        `${getPolymarketEndpoints().GAMMA_API_ENDPOINT}/events/keyset?${query}`,
        'Failed to fetch series events',
        'Malformed keyset series events response',
      );
      // Calls #parse directly, so the series is neither sorted by price nor overlaid with cached
      // game data.
      return this.#parse(events, { category: PolymarketProvider.FALLBACK_CATEGORY });
    });
  }

  async getCarouselMarkets(): Promise<PredictMarketRecord[]> {
    return orElse([], 'getCarouselMarkets', 'Error fetching carousel markets:', {}, async () => {
      const items = await fetchCarouselFromPolymarketApi();
      const events = items.map(({ event }) => event).filter(({ ended }) => !ended);
      // Ended events are already gone by now; this second filter works on parsed data and keeps
      // open markets that have at least one outcome.
      const markets = (await this.#parseEventsToMarkets(events, 'trending'))
        .filter(({ status, outcomes }) => status === PredictMarketStatus.OPEN && outcomes.length > 0)
        .map((market) => {
          // The comparison is by identity: if the very same array comes back, the market is passed
          // on as it is. Otherwise a copy takes the shorter or changed list, and the parsed record
          // keeps its own.
          const outcomes = getPrimarySportsCardOutcomes(market.outcomes, market.game?.league);
          return outcomes === market.outcomes ? market : { ...market, outcomes };
        });
      return markets;
    });
  }

  async getPriceHistory(params: PriceHistoryParams): Promise<PredictPricePoint[]> {
    const { marketId, fidelity, interval, startTs, endTs } = params;
    // Thrown outside orElse, so a missing id rejects, whereas later failures give an empty
    // history.
    if (!marketId) throw new Error('marketId parameter is required');
    const context = { marketId, fidelity, interval, startTs, endTs };
    return orElse([], 'getPriceHistory', 'Error getting price history via Polymarket API:', context, async () => {
      const query = new URLSearchParams({ market: marketId });
      if (typeof fidelity === 'number') query.set('fidelity', String(fidelity));
      // A time range needs both ends and wins over interval. If only one end is given, it is
      // ignored and interval is used, if there is one.
      if (startTs !== undefined && endTs !== undefined) {
        query.set('startTs', String(startTs));
        query.set('endTs', String(endTs));
      } else if (interval) query.set('interval', interval);
      const url = `${getPolymarketEndpoints().CLOB_ENDPOINT}/prices-history?${query}`;
      const answer = await requestJson(url, 'Failed to get price history');
      // Keeps the tail of an overlong list: of 12,000 entries the first 2,000 are dropped. An
      // answer of another shape counts as an empty history.
      const history = isObject(answer) && Array.isArray(answer.history) ? answer.history.slice(-MOST_POINTS) : [];
      // Points are checked one by one, so a malformed one, such as a price of 1.2, is left out
      // without losing the rest.
      return history.flatMap((point) => (v.is(PointSchema, point) ? [{ timestamp: point.t, price: point.p }] : []));
    });
  }

  /**
   * Null stands for every failure, including an answer without an open price. Errors are logged
   * here but do not go through reportFailure.
   */
  async getCryptoTargetPrice(params: CryptoTargetPriceParams): Promise<number | null> {
    try {
      const { openPrice } = await fetchCryptoPrices(params);
      if (!openPrice) throw new Error('Crypto target price API returned unexpected shape');
      return openPrice;
    } catch (error) {
      log('Error getting crypto target price via Polymarket API:', error);
      return null;
    }
  }

  /**
   * The coin's price at the start of each of the last periods, and at the end of this one. Times are in milliseconds.
   */
  async getCryptoPriceHistory(params: CryptoPriceParams): Promise<PredictPricePoint[]> {
    const [start, end] = [Date.parse(params.eventStartTime), Date.parse(params.endDate)];
    const lengthMs = end - start;
    // Written as a negation so that NaN, which an unreadable date produces, is refused as well as
    // a zero or negative length.
    if (!(lengthMs > 0)) throw new Error('A stretch needs a beginning and an end');
    // Drops the milliseconds when they are zero, so 12:00:00.000Z becomes 12:00:00Z. The text also
    // forms part of the cache key, so equal moments must always be written alike.
    const toIso = (time: number) => new Date(time).toISOString().replace('.000Z', 'Z');
    // Oldest first, ending with the current period. For a five-minute period that starts at 12:00,
    // index 0 gives 11:05 and index 11 gives 12:00.
    const starts = Array.from(
      { length: EARLIER_STRETCHES + 1 },
      (_, index) => start - (EARLIER_STRETCHES - index) * lengthMs,
    );
    // Waits for all periods even if some fail, which leaves gaps in the chart instead of no chart.
    const answers = await Promise.allSettled(
      starts.map((from) =>
        this.#readStretch({ ...params, eventStartTime: toIso(from), endDate: toIso(from + lengthMs) }),
      ),
    );
    const failed = answers.find((answer) => answer.status === 'rejected');
    // Throws only if not a single period could be read, passing on the first reason.
    if (failed && answers.every(({ status }) => status === 'rejected')) throw failed.reason;
    // The index still matches starts because failed answers keep their place in the list until
    // this step skips them.
    const points = answers.flatMap((answer, index) =>
      answer.status === 'fulfilled' && answer.value.openPrice
        ? [{ timestamp: starts[index]!, price: answer.value.openPrice }]
        : [],
    );
    // The last answer belongs to the current period. Its close price, once there is one, adds a
    // final point at the end time, for 13 points at most.
    const last = answers.at(-1);
    const closePrice = last?.status === 'fulfilled' ? last.value.closePrice : undefined;
    return closePrice ? [...points, { timestamp: end, price: closePrice }] : points;
  }

  /** The prices of past periods are cached, so that the next chart needs few requests. */
  async #readStretch(params: CryptoPriceParams): Promise<CryptoPrices> {
    const key = [params.symbol, params.variant, params.eventStartTime, params.endDate].join('|');
    const known = this.#endedStretches.get(key);
    if (known) return known;
    const prices = await fetchCryptoPrices(params);
    // Without both prices the period may still change, so it is returned but not stored.
    if (prices.openPrice && prices.closePrice) {
      if (this.#endedStretches.size >= MOST_STRETCHES) this.#endedStretches.clear();
      this.#endedStretches.set(key, prices);
    }
    return prices;
  }

  async getPrices({ queries }: { queries: PriceQuery[] }): Promise<PricesAnswer> {
    // An empty list is a caller's error and rejects; once past this check, failures give an answer
    // with empty results.
    if (!queries?.length) throw new Error('queries parameter is required and must not be empty');
    const { providerId } = this;
    const context = { queriesCount: queries.length };
    const nothing: PricesAnswer = { providerId, results: [] };
    return orElse(nothing, 'getPrices', 'Error getting prices via Polymarket API:', context, async () => {
      // Each token is asked for twice, once per side, so three queries send six entries.
      const body = queries.flatMap(({ outcomeTokenId: token_id }) => [
        { token_id, side: Side.BUY },
        { token_id, side: Side.SELL },
      ]);
      const { ok, status, text } = await fetchWithTimeout(`${getPolymarketEndpoints().CLOB_ENDPOINT}/prices`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
      });
      if (!ok) throw new Error(`POST /prices failed: ${status} ${text.slice(0, 200)}`);
      const answer: unknown = JSON.parse(text);
      if (!isObject(answer)) throw new Error('Malformed prices response');
      // Swapped: users buy at the price at which others sell.
      const results = queries.map((query) => {
        // The own-property check keeps an id such as "constructor" from reading something
        // inherited. Results are built from the queries, so they keep their order, and a token
        // missing from the answer gets zeros.
        const quotes = Object.hasOwn(answer, query.outcomeTokenId) ? answer[query.outcomeTokenId] : undefined;
        const read = (side: Side) => toSharePrice(isObject(quotes) ? quotes[side] : undefined);
        // With quotes of 0.40 under BUY and 0.42 under SELL, the entry reads buy 0.42 and sell
        // 0.40.
        return { ...query, entry: { buy: read(Side.SELL), sell: read(Side.BUY) } };
      });
      return { providerId, results };
    });
  }

  async #parseEventsToMarkets(events: RawEvent[], category: string): Promise<PredictMarketRecord[]> {
    const markets = await this.#parse(events, { category, sortMarketsBy: 'price' });
    // With no live sports leagues configured, the game cache is not touched.
    const hasGames = this.getFeatureFlags().liveSportsLeagues.length > 0;
    return hasGames ? GameCache.getInstance().overlayOnMarkets(markets) : markets;
  }

  async #parse(
    events: RawEvent[],
    { withGames = true, ...options }: { category: string; sortMarketsBy?: string; withGames?: boolean },
  ): Promise<PredictMarketRecord[]> {
    const { liveSportsLeagues, extendedSportsMarketsLeagues, enabledSportsMarketTypes } = this.getFeatureFlags();
    let teamLookup: TeamLookup | undefined;
    if (withGames && liveSportsLeagues.length > 0 && events.length > 0) {
      const teams = TeamsCache.getInstance();
      // Must finish before parsing, because the lookup below reads from the cache without waiting.
      // If loading rejects, the whole parse does too.
      await teams.ensureTeamsLoadedBatch(extractNeededTeamsFromEvents(events, liveSportsLeagues));
      teamLookup = (league, abbreviation) => teams.getTeam(league, abbreviation);
    }
    return parsePolymarketEvents(events, {
      ...options,
      teamLookup,
      liveSportsLeagues,
      extendedSportsMarketsLeagues,
      enabledSportsMarketTypes,
    });
  }
}

/** Stops at a page that is empty or links to itself, which would be read forever. */
const getNextCursor = ({ events, nextCursor }: EventPage, { afterCursor }: { afterCursor?: string }) =>
  events.length > 0 && nextCursor !== afterCursor ? nextCursor : null;

/** A game with the markets of its related events. If they cannot be read, the game is returned alone. */
async function resolveSportMarketFromPolymarket(
  event: RawEvent,
  extendedLeagues: readonly string[],
): Promise<{ resolved: RawEvent; childMarketIds?: string[] }> {
  const league = getEventLeague(event, extendedLeagues);
  if (!league || !extendedLeagues.includes(league)) return { resolved: event };
  try {
    // A child event asks for its parent's family, and an event without a parent uses its own id.
    const family = await fetchChildEventsFromGammaApi({ parentEventId: event.parentEventId ?? event.id });
    // Unrelated events must not add their markets to this one.
    if (!family.some(({ id }) => id === event.id)) throw new Error('The event is not among its family');
    // The ids cover the whole family, including the event that was asked for.
    return { resolved: mergeChildEventsIntoParent(family), childMarketIds: family.map(({ id }) => id) };
  } catch (error) {
    log('Failed to fetch child events, using resolved event only:', error);
    return { resolved: event };
  }
}

const PointSchema = v.object({
  t: v.pipe(v.number(), v.minValue(0)),
  p: v.pipe(v.number(), v.minValue(0), v.maxValue(1)),
});
/**
 * Prices must be above zero, so the truthiness checks on them elsewhere can only mean that a price
 * is absent.
 */
const CryptoPricesSchema = v.object({
  openPrice: detail(v.pipe(FigureSchema, v.gtValue(0))),
  closePrice: detail(v.pipe(FigureSchema, v.gtValue(0))),
  timestamp: detail(TimeMsSchema),
});

type CryptoPrices = v.InferOutput<typeof CryptoPricesSchema>;

/**
 * Serves both the single target price and the price history. Throws on a failed status, on invalid
 * JSON and on an answer that does not fit the schema.
 */
async function fetchCryptoPrices({
  symbol,
  eventStartTime,
  variant,
  endDate,
  twapWindowSeconds,
}: CryptoTargetPriceParams): Promise<CryptoPrices> {
  const query = new URLSearchParams({ symbol, eventStartTime, variant, endDate });
  // The flag and the window are sent together or not at all. The window is rounded to whole
  // seconds, so 59.6 is sent as 60.
  if (twapWindowSeconds !== undefined) {
    query.set('twapEnabled', 'true');
    query.set('twapLookbackSeconds', String(Math.round(twapWindowSeconds)));
  }
  const response = await fetchWithTimeout(`${getPolymarketEndpoints().CRYPTO_PRICE_ENDPOINT}?${query}`);
  if (!response.ok) throw new Error(`Crypto target price API returned ${response.status}`);
  return v.parse(CryptoPricesSchema, JSON.parse(response.text));
}

/** A share costs between zero and one dollar. */
function toSharePrice(quote: unknown): number {
  // Numeric text is accepted, so "0.42" gives 0.42. Text that is no number becomes NaN, fails both
  // comparisons below and ends as 0, as does 1.5. A result of 0 can thus also mean that there was
  // no usable quote.
  const price = typeof quote === 'string' || typeof quote === 'number' ? Number(quote) : 0;
  return price >= 0 && price <= 1 ? price : 0;
}

async function failLoudly<Result>(
  operation: string,
  text: string,
  context: Record<string, unknown>,
  run: () => Promise<Result>,
): Promise<Result> {
  try {
    // The await is needed: returning the bare promise would let a rejection bypass the catch
    // block.
    return await run();
  } catch (error) {
    log(text, error);
    reportFailure(operation, error, context);
    throw ensureError(error);
  }
}

/**
 * Takes the arguments of failLoudly after the fallback. The failure is still logged and reported
 * before the fallback is returned, so the caller cannot tell it from a real answer of the same
 * value.
 */
function orElse<Result>(fallback: Result, ...args: Parameters<typeof failLoudly<Result>>): Promise<Result> {
  return failLoudly(...args).catch(() => fallback);
}
