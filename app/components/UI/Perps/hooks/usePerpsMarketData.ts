import { type PerpsMarketInfo, parseAssetName } from '@nembra/perps-controller';
import { SECOND } from '~/constants/time';
import { getPerpsController, PerpsConnectionManager } from '~/core/Perps';
import { usePerpsConnectionState } from './usePerpsConnectionState';
import { useStreamValue } from './useStreamValue';

type Told = { market: PerpsMarketInfo | undefined } | { error: unknown };

const RETRY_MS = 3 * SECOND;
const LONGEST_RETRY_MS = 30 * SECOND;

/**
 * A market's rules, such as the decimals of its sizes and its maximum leverage. Set `isHeld` for a market with an open
 * position, which can be changed and closed even if the market is no longer offered.
 */
export function usePerpsMarketData({ asset, isHeld = false }: { asset: string | undefined; isHeld?: boolean }): {
  marketData: PerpsMarketInfo | null;
  isLoading: boolean;
  error: unknown;
} {
  const { isInitialized } = usePerpsConnectionState();
  const key = isInitialized && asset ? [asset, isHeld].join('|') : undefined;
  const told = useStreamValue<Told>('market', key, (_stream, tell) => followRules(asset ?? '', isHeld, tell));
  const error = told && 'error' in told ? told.error : null;
  const marketData = (told && 'market' in told && told.market) || null;
  return { marketData, isLoading: Boolean(asset) && !told, error };
}

/** Retries until the rules are known, and at once after a reconnection: no order is possible without them. */
function followRules(asset: string, isHeld: boolean, tell: (value: Told) => void): () => void {
  let hasLeft = false;
  let failures = 0;
  let pause: ReturnType<typeof setTimeout> | undefined;
  const answer = (value: Told) => {
    if (hasLeft) return;
    tell(value);
    if ('market' in value && value.market) return unfollowLine();
    pause = setTimeout(ask, Math.min(RETRY_MS * 2 ** failures++, LONGEST_RETRY_MS));
  };
  const ask = () => {
    pause = undefined;
    getPerpsController()
      ?.getMarkets({ symbols: [asset], dex: parseAssetName(asset).dex ?? '', skipFilters: isHeld })
      .then(
        (markets) => answer({ market: markets.find(({ name }) => name === asset) }),
        (error: unknown) => answer({ error }),
      );
  };
  let wasLive = PerpsConnectionManager.getLineState().isLive;
  const unfollowLine = PerpsConnectionManager.subscribe(() => {
    const { isLive } = PerpsConnectionManager.getLineState();
    const isBack = isLive && !wasLive;
    wasLive = isLive;
    if (!isBack || !pause) return;
    clearTimeout(pause);
    ask();
  });
  ask();
  return () => {
    hasLeft = true;
    clearTimeout(pause);
    unfollowLine();
  };
}
