/** Whether a pattern matches the symbol of a HIP-3 market. */
export type MarketMatcher = (symbol: string) => boolean;
export type CompiledMarketPattern = { pattern: string; matcher: MarketMatcher };

/** "xyz" matches all markets of a DEX, "xyz:TSLA" one, and "xyz:T*" those with that prefix. */
const PATTERN = /^[A-Za-z0-9][A-Za-z0-9_-]{0,31}(:([A-Za-z0-9._-]{1,32}\*?|\*))?$/;

export function validateMarketPattern(pattern: string): void {
  if (!PATTERN.test(pattern)) throw new Error(`Invalid market pattern: ${pattern.slice(0, 80)}`);
}

export function compileMarketPattern(pattern: string): MarketMatcher {
  validateMarketPattern(pattern);
  const [dex = '', market = '*'] = pattern.split(':');
  const wanted = `${dex.toLowerCase()}:${market.replace(/\*$/, '').toLowerCase()}`;
  return market.endsWith('*')
    ? (symbol) => symbol.toLowerCase().startsWith(wanted)
    : (symbol) => symbol.toLowerCase() === wanted;
}

/** Whether a market is offered. Markets of the main DEX always are; an empty allowlist allows all others. */
export function shouldIncludeMarket(
  symbol: string,
  dex: string | null,
  isHip3Enabled: boolean,
  allowlist: readonly CompiledMarketPattern[],
  blocklist: readonly CompiledMarketPattern[],
): boolean {
  if (!dex) return true;
  const matches = ({ matcher }: CompiledMarketPattern) => matcher(symbol);
  return isHip3Enabled && !blocklist.some(matches) && (allowlist.length === 0 || allowlist.some(matches));
}

/** Sorts DEX names and removes duplicates, with "main" first, so that equal sets give equal lists. */
export function canonicalizeHyperLiquidDexes(dexes: Iterable<string>): string[] {
  const others = new Set(dexes);
  others.delete('main');
  return ['main', ...[...others].sort()];
}
