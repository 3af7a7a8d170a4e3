import { PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE } from '@nembra/perps-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { KestlyticsEvents } from '~/core/Analytics';
import { EngineHolder } from '~/core/Engine/holder';
import { selectPerpsAdvancedChartEnabledFlag } from '~/selectors/featureFlagController/perps';
import { useParams } from '~/util/navigation/navUtils';
import { getPerpsChartAnalyticsProperties, getPerpsChartLibrary } from '../chart/chartAnalytics';
import type { MarketDetailsParams } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { PerpsProMarketView } from '../pro/PerpsProMarketView';
import { useIsPerpsProModeActive } from '../pro/usePerpsMode';
import { PerpsMarketDetailsView } from './PerpsMarketDetailsView';

/** A market's screen, in the simple or the pro view. */
export function PerpsMarketDetailsRouter() {
  useVisit();
  return useIsPerpsProModeActive() ? <PerpsProMarketView /> : <PerpsMarketDetailsView />;
}

/** Adds the market to the recently viewed ones and reports the visit. */
function useVisit(): void {
  const { track } = usePerpsAnalyticsTracker();
  const { market, source, source_section } = useParams<MarketDetailsParams>();
  const { symbol } = market;
  const isListed = usePerpsMarkets().markets.some((one) => one.symbol === symbol);
  const library = getPerpsChartLibrary(useSelector(selectPerpsAdvancedChartEnabledFlag));
  useEffect(() => {
    if (isListed) EngineHolder.context.PerpsController.recordMarketViewed(symbol);
  }, [symbol, isListed]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit is tracked once.
  useEffect(() => {
    track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
      [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: PERPS_EVENT_VALUE.SCREEN_TYPE.ASSET_DETAILS,
      [PERPS_EVENT_PROPERTY.ASSET]: symbol,
      ...(source && { [PERPS_EVENT_PROPERTY.SOURCE]: source }),
      ...(source_section && { source_section }),
      ...getPerpsChartAnalyticsProperties(library),
    });
  }, [symbol]);
}
