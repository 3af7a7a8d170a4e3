/** How well a market matches a search. Lower is better. */
export enum MarketMatchRank {
  /**
   * The numbers matter: the best field is found with `Math.min`, and markets are sorted by
   * subtracting ranks.
   */
  Exact = 0,
  Prefix = 1,
  Substring = 2,
}

type SearchedMarket = { symbol: string; name: string; keywords?: readonly string[] };

export function getMarketMatchRank(market: SearchedMarket, query: string | undefined): MarketMatchRank | undefined {
  const wanted = query?.trim().toLowerCase();
  if (!wanted) return undefined;
  // `??` keeps `Exact`, which is 0 and would be lost with `||`. Fields that don't match become an
  // empty array and vanish in the flattening.
  const ranks = [market.symbol, market.name, ...(market.keywords ?? [])].flatMap((field) => rank(field, wanted) ?? []);
  return ranks.length > 0 ? Math.min(...ranks) : undefined;
}

/** The matching markets, best first. An empty search returns the same list object. */
export function rankMarketsByQuery<Market extends SearchedMarket>(
  markets: Market[],
  query: string | undefined,
): Market[] {
  if (!query?.trim()) return markets;
  // Ranks each market once before sorting. The sort is stable, so markets of equal rank keep their
  // given order.
  return markets
    .flatMap((market) => {
      const found = getMarketMatchRank(market, query);
      // Compares with undefined because an exact match has rank 0, which is falsy.
      return found === undefined ? [] : [{ market, found }];
    })
    .sort((one, other) => one.found - other.found)
    .map(({ market }) => market);
}

/** The matching markets in their original order. */
export function filterMarketsByQuery<Market extends SearchedMarket>(
  markets: Market[],
  query: string | undefined,
): Market[] {
  if (!query?.trim()) return markets;
  return markets.filter((market) => getMarketMatchRank(market, query) !== undefined);
}

/**
 * `wanted` must already be trimmed and in lower case; just the field is converted here.
 */
function rank(field: string | undefined, wanted: string): MarketMatchRank | undefined {
  const text = field?.toLowerCase();
  if (!text?.includes(wanted)) return undefined;
  if (text === wanted) return MarketMatchRank.Exact;
  return text.startsWith(wanted) ? MarketMatchRank.Prefix : MarketMatchRank.Substring;
}
