/*
 * Puts configured markets at the front of a category's page and drops markets that configuration
 * hides. Highlights come from two sources, fixed market ids and series ids; both are read at the
 * same time and merged in that order, with the rest of the page behind them. A series adds at most
 * one market, chosen from those that end near the corrected current time.
 */
import { correctedNow } from '@nembra/controller-host';
import { ensureError } from './errors';
import type { PredictFeatureFlags } from './flags';
import { log } from './polymarket/platform';
import { findLiveMarket, findNearestMarket, SERIES_MAX_EVENTS } from './series/series';
import { type PredictMarketRecord, PredictMarketStatus } from './types/market';
import type { PredictMarketProvider } from './types/provider';

const HOUR_MS = 3_600_000;

/** The markets that the wallet shows at the top of a category. */
export class MarketHighlights {
  constructor(readonly provider: PredictMarketProvider) {}

  async putFirst(
    page: PredictMarketRecord[],
    category: string,
    { highlights }: PredictFeatureFlags['marketHighlightsFlag'],
  ): Promise<PredictMarketRecord[]> {
    // The first entry for the category counts; a missing entry or list acts as an empty one.
    const { markets: ids = [], series = [] } = highlights.find((entry) => entry.category === category) ?? {};
    if (ids.length === 0 && series.length === 0) return page;
    const found = await Promise.all([
      ids.length > 0 ? this.provider.getMarketsByIds(ids) : [],
      this.#resolveSeriesHighlights(series),
    ]);
    const highlighted = new Map<string, PredictMarketRecord>();
    for (const market of found.flat()) {
      // A market named both by id and through a series keeps its first place.
      if (market.status !== PredictMarketStatus.OPEN || highlighted.has(market.id)) continue;
      highlighted.set(market.id, { ...market, isHighlighted: true });
    }
    // With page a, b, c and b highlighted, the result is b, a, c. A configured market that is not
    // open gets no highlight and stays at its usual place in the page.
    return [...highlighted.values(), ...page.filter(({ id }) => !highlighted.has(id))];
  }

  /** For each series, the market of the current period, or else of the nearest one. */
  async #resolveSeriesHighlights(seriesIds: string[]): Promise<PredictMarketRecord[]> {
    const now = correctedNow();
    // Reaching back one hour keeps a market in the answer whose period has just ended, as a
    // candidate for the nearest one.
    const endDateMin = new Date(now - HOUR_MS).toISOString();
    const endDateMax = new Date(now + 7 * 24 * HOUR_MS).toISOString();
    const found = await Promise.all(
      seriesIds.map(async (seriesId) => {
        try {
          const params = { seriesId, endDateMin, endDateMax, limit: SERIES_MAX_EVENTS };
          const markets = await this.provider.getMarketSeries(params);
          return findLiveMarket(markets, now) ?? findNearestMarket(markets, now);
        } catch (error) {
          // A failed lookup costs only its own series; the others still resolve.
          const { message } = ensureError(error);
          log('PredictController: failed to resolve series highlight', { seriesId, error: message });
          return undefined;
        }
      }),
    );
    return found.filter((market) => market !== undefined);
  }
}

export function filterHiddenMarkets(
  markets: PredictMarketRecord[],
  { hidden }: PredictFeatureFlags['hiddenMarketsFlag'],
  category: string | undefined,
): PredictMarketRecord[] {
  const entry = hidden.find((one) => one.category === category);
  if (!entry) return markets;
  // Either match is enough to hide a market: its id or its slug.
  return markets.filter(({ id, slug }) => !entry.marketIds.includes(id) && !entry.slugs.includes(slug));
}
