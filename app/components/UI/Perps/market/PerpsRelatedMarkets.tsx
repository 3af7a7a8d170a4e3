/*
 * Lists other markets from the same category as the given one, as a scrolling row of pills. The
 * candidates are filtered and sorted first, then matched to the market, which yields both the
 * category and its markets. Pressing a pill opens that market and pressing the header opens the
 * category's full list; both first report the press through `report`, and both name this section
 * as the source of the navigation.
 */
import { PERPS_EVENT_PROPERTY, type PerpsMarketData } from '@nembra/perps-controller';
import { useMemo } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { usePerpsNavigation } from '../frame/usePerpsNavigation';
import { PerpsHomeSectionFrame } from '../home/PerpsHomeSection';
import { PerpsPillItem, PillScrollList, SectionPillsSkeleton } from '../home/pills';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { filterAndSortMarkets, getRelatedMarketsForMarket } from '../markets/marketRules';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';

const RELATED_MARKETS_SOURCE = 'related_markets';
const RELATED_MARKET_CLICKED = 'related_market_clicked';
const RELATED_MARKETS_HEADER_TAPPED = 'related_markets_header_tapped';
const RELATED_MARKETS_EVENT_PROPERTY = {
  SOURCE_MARKET: 'source_market',
  MARKET: 'market',
  CATEGORY: 'category',
  POSITION: 'position',
} as const;
/**
 * Limits the row only; the header's action leads to the category in the market list.
 */
const MOST = 10;

/** Other markets of the same category. */
export function PerpsRelatedMarkets({
  market,
  markets,
}: {
  market: PerpsMarketData;
  markets: readonly PerpsMarketData[];
}) {
  const { track } = usePerpsAnalyticsTracker();
  const { navigateToMarketDetails, navigateToMarketList } = usePerpsNavigation();
  // Filtering and sorting the markets is repeated only when `market` or `markets` changes
  // identity, so a caller should not build a new array for each render.
  const related = useMemo(
    () => getRelatedMarketsForMarket(market, filterAndSortMarkets({ marketData: markets, showZeroVolume: false })),
    [market, markets],
  );
  // Without a related category the whole section goes, title included. The return has to stay
  // below the hooks, which React needs to run in the same order each time.
  if (!related) return null;
  const { collection } = related;
  // Adds the viewed market and the category to each event. `properties` is spread last, so a
  // caller's value would win over a shared one with the same key.
  const report = (type: string, properties: Record<string, string | number> = {}) =>
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: type,
      [RELATED_MARKETS_EVENT_PROPERTY.SOURCE_MARKET]: market.symbol,
      [RELATED_MARKETS_EVENT_PROPERTY.CATEGORY]: collection.id,
      ...properties,
    });
  // The pill's index starts at 0 but the reported position at 1, so the third pill has index 2 and
  // is reported as 3.
  const open = (chosen: PerpsMarketData, index: number) => {
    report(RELATED_MARKET_CLICKED, {
      [RELATED_MARKETS_EVENT_PROPERTY.MARKET]: chosen.symbol,
      [RELATED_MARKETS_EVENT_PROPERTY.POSITION]: index + 1,
    });
    navigateToMarketDetails({ market: chosen, source: RELATED_MARKETS_SOURCE });
  };
  const openAll = () => {
    report(RELATED_MARKETS_HEADER_TAPPED);
    // The category's id serves as the filter, so the list opens on the same category that the
    // section's title names.
    navigateToMarketList({ source: RELATED_MARKETS_SOURCE, defaultMarketTypeFilter: collection.id });
  };
  return (
    <View testID={ids.RELATED}>
      <PerpsHomeSectionFrame
        title={strings('perps.market_details.more_of', { category: collection.label })}
        action={{ label: strings('perps.home.see_all'), onPress: openAll }}
      >
        <PillScrollList
          data={related.markets.slice(0, MOST)}
          isLoading={false}
          Skeleton={SectionPillsSkeleton}
          keyExtractor={({ symbol }) => symbol}
          renderItem={(one, index) => (
            <PerpsPillItem item={{ market: one }} onNavigateToMarketDetails={(chosen) => open(chosen, index)} />
          )}
        />
      </PerpsHomeSectionFrame>
    </View>
  );
}
