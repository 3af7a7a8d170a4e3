/** Types of sports markets are compared in lower case: "moneyline", "first_half_totals". */
const read = (type: string | undefined) => type?.toLowerCase() ?? '';

export const isMoneylineMarketType = (type: string | undefined) => read(type) === 'moneyline';
export const isSpreadOutcomeType = (type: string | undefined) => /spread|handicap/.test(read(type));
export const isTotalsOutcomeType = (type: string | undefined) => /total|over_under/.test(read(type));
/** Types with several markets that differ only in their line. */
export const isLineOutcomeType = (type: string | undefined) => isSpreadOutcomeType(type) || isTotalsOutcomeType(type);
export const isTeamToAdvanceMarketType = (type: string | undefined) => /to_advance|to_qualify/.test(read(type));

/** Winner, spreads and totals come first, then all others by name. */
export function getSportsMarketTypePriority(type: string): number {
  if (isMoneylineMarketType(type)) return 0;
  if (read(type) === 'spreads') return 1;
  if (read(type) === 'totals') return 2;
  return 3;
}

type SportsMarket = { sportsMarketType?: string; liquidity?: number; volumeNum?: number };

/** Sorts the markets of a game as they are shown. */
export function sortGameMarkets<Market extends SportsMarket>(markets: readonly Market[]): Market[] {
  const buckets = new Map<string, Market[]>();
  for (const market of markets) {
    const type = market.sportsMarketType ?? 'other';
    const bucket = buckets.get(type);
    if (bucket) bucket.push(market);
    else buckets.set(type, [market]);
  }
  return [...buckets]
    .sort(([one], [other]) => {
      const priority = getSportsMarketTypePriority(one);
      const difference = priority - getSportsMarketTypePriority(other);
      return difference || (priority === 3 ? one.toLowerCase().localeCompare(other.toLowerCase()) : 0);
    })
    .flatMap(([type, bucket]) => (isLineOutcomeType(type) ? bucket : sortByLiquidityAndVolume(bucket)));
}

export function sortByLiquidityAndVolume<Market extends SportsMarket>(markets: readonly Market[]): Market[] {
  return [...markets].sort((one, other) => getLiquidityAndVolume(other) - getLiquidityAndVolume(one));
}

const getLiquidityAndVolume = ({ liquidity = 0, volumeNum = 0 }: SportsMarket) => liquidity + volumeNum;
