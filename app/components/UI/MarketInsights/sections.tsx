import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { isRestrictedSomewhere } from '~/components/UI/TokenSecurity';
import { selectMarketInsightsEnabled, selectMarketInsightsPerpsEnabled } from '~/selectors/featureFlagController/home';
import { MarketInsightsEntryCard, MarketInsightsEntryCardSkeleton } from './MarketInsightsEntryCard';
import { useMarketInsights } from './useMarketInsights';

/** Section of a token's page. */
export function MarketInsightsTokenSection({ token, tellInsights }: TokenPage) {
  const { assetId, symbol, name } = token;
  const isEnabled = useSelector(selectMarketInsightsEnabled);
  const { report, isLoading, timeAgo } = useMarketInsights(assetId, isEnabled);
  const isShown = report !== null;
  useEffect(() => {
    if (!isLoading) tellInsights(isShown);
  }, [isLoading, isShown, tellInsights]);
  if (isLoading) return <MarketInsightsEntryCardSkeleton />;
  if (!report || !assetId) return null;
  return (
    <MarketInsightsEntryCard
      report={report}
      timeAgo={timeAgo}
      assetId={assetId}
      symbol={symbol ?? name ?? ''}
      isRestricted={isRestrictedSomewhere(token)}
    />
  );
}

/** Id of a perpetual market in the insights service. */
const toPerpsInsightsId = (symbol: string): string => `perps:hyperliquid/market:${encodeURIComponent(symbol)}`;

/** Section of a perpetual market's screen. */
export function MarketInsightsPerpsSection({ symbol }: { symbol: string }) {
  const areInsightsEnabled = useSelector(selectMarketInsightsEnabled);
  const isEnabled = useSelector(selectMarketInsightsPerpsEnabled) && areInsightsEnabled;
  const assetId = toPerpsInsightsId(symbol);
  const { report, isLoading, timeAgo } = useMarketInsights(assetId, isEnabled);
  if (isLoading) return <MarketInsightsEntryCardSkeleton />;
  return report && <MarketInsightsEntryCard report={report} timeAgo={timeAgo} assetId={assetId} symbol={symbol} />;
}
