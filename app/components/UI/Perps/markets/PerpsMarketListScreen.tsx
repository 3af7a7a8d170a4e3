import { Icon, IconColor, IconSize, Screen, TabEmptyState, useTailwind } from '@nembra/design-system';
import { PERPS_EVENT_VALUE, type PerpsMarketData } from '@nembra/perps-controller';
import { CommonActions, type NavigationState, StackActions, useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { View } from 'react-native';
import { SearchTextField } from '~/component-library/components/Form/SearchTextField';
import { RecycledList } from '~/component-library/components/List/RecycledList';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { playSelection } from '~/util/haptics';
import { useParams } from '~/util/navigation/navUtils';
import { TraceName, TraceOperation } from '~/util/trace';
import type { MarketDetailsParams, MarketListParams } from '../frame/usePerpsNavigation';
import { usePerpsScreenTrace } from '../frame/usePerpsScreenTrace';
import { PerpsMarketListViewSelectorsIDs as ids } from '../testIds';
import { PerpsListFilterRow, PerpsSortRow, SortSheet } from './MarketListControls';
import { PerpsMarketRow } from './PerpsMarketRow';
import { PerpsRecentlyViewedRail, RECENTLY_VIEWED_SOURCE_SECTION } from './PerpsRecentlyViewedRail';
import { PerpsRowPlaceholder } from './PerpsRowPlaceholder';
import { useMarketListState } from './useMarketListState';
import { useSearchReports } from './useSearchReports';

const { SOURCE, SOURCE_SECTION } = PERPS_EVENT_VALUE;
const { PERPS } = RouteNames;
const DRAW_DISTANCE = 200;

type Props = {
  /** Called with the chosen market instead of opening its screen. */
  onMarketPick?: (market: PerpsMarketData) => void;
};

/** All markets, with search and filters. */
export function PerpsMarketListScreen({ onMarketPick }: Props) {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const params = useParams<MarketListParams>();
  const list = useMarketListState(params);
  const { displayed, searchQuery, isWatchlistOnly, filterKey, isLoading } = list;
  const [isSorting, setSorting] = useState(false);
  const openMarket = useOpenMarket(params);
  const reportResultTapped = useSearchReports(list);
  usePerpsScreenTrace({
    traceName: TraceName.PerpsMarketListView,
    op: TraceOperation.PerpsOperation,
    startCondition: true,
    endConditions: [!isLoading],
  });

  const pick = (market: PerpsMarketData, given?: string) => {
    if (params.replacesMarket) playSelection();
    if (onMarketPick) return onMarketPick(market);
    if (!given && searchQuery.trim()) reportResultTapped(market);
    openMarket(market, given ?? getSourceSection({ searchQuery, isWatchlistOnly, filterKey }));
  };
  // The row callback stays the same, so that rows only render again when their market changes.
  const latestPick = useRef(pick);
  latestPick.current = pick;
  const renderItem = useCallback(
    ({ item }: { item: PerpsMarketData }) => (
      <View style={ROW}>
        <PerpsMarketRow market={item} onPress={pickRow.current} showBadge={false} />
      </View>
    ),
    [],
  );
  const pickRow = useRef((market: PerpsMarketData) => latestPick.current(market));

  const isWhole = !searchQuery.trim() && !isWatchlistOnly && filterKey === 'all';
  return (
    <View style={tw('flex-1')}>
      <Screen
        title={strings('perps.market_list.title')}
        onBack={goBack}
        backButtonProps={{ testID: ids.BACK_BUTTON }}
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
      >
        <View style={tw('gap-2 px-6 pb-2')}>
          <SearchTextField
            value={searchQuery}
            onChangeText={list.setSearchQuery}
            placeholder={strings('perps.market_list.search')}
            testID={ids.SEARCH_FIELD}
          />
        </View>
        <PerpsListFilterRow list={list} />
        <PerpsSortRow list={list} onChoose={() => setSorting(true)} />
        {isLoading ? (
          <View style={tw('px-6')}>
            <PerpsRowPlaceholder count={7} />
          </View>
        ) : displayed.length === 0 ? (
          <PerpsMarketListEmptyState
            description={strings(
              isWatchlistOnly && !searchQuery.trim()
                ? 'perps.market_list.nothing_watched'
                : 'perps.market_list.nothing_found',
            )}
            ctaLabel={strings('perps.market_list.show_all')}
            onCtaPress={list.showAll}
            ctaTestID={ids.EMPTY_BUTTON}
            containerTestID={ids.EMPTY}
          />
        ) : (
          <RecycledList
            data={displayed}
            renderItem={renderItem}
            keyExtractor={({ symbol }) => symbol}
            ListHeaderComponent={
              isWhole ? (
                <PerpsRecentlyViewedRail
                  markets={list.markets}
                  onOpen={(market) => pick(market, RECENTLY_VIEWED_SOURCE_SECTION)}
                />
              ) : null
            }
            drawDistance={DRAW_DISTANCE}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
            contentContainerStyle={tw('pb-8')}
            testID={ids.LIST}
          />
        )}
      </Screen>
      {isSorting ? <SortSheet list={list} onClose={() => setSorting(false)} /> : null}
    </View>
  );
}

const ROW = { paddingHorizontal: 24 };

/** The part of the list in which a market was found, for analytics. */
export function getSourceSection({
  searchQuery,
  isWatchlistOnly,
  filterKey,
}: {
  searchQuery: string;
  isWatchlistOnly: boolean;
  filterKey: string;
}): string {
  if (searchQuery.trim()) return SOURCE_SECTION.ACTIVE_SEARCH;
  if (isWatchlistOnly) return SOURCE_SECTION.WATCHLIST;
  if (filterKey === 'all') return SOURCE_SECTION.ALL_MARKETS;
  const named: Readonly<Record<string, string>> = SOURCE_SECTION;
  const member = filterKey.toUpperCase();
  return Object.hasOwn(named, member) ? (named[member] as string) : filterKey;
}

function useOpenMarket({ replacesMarket, transactionActiveAbTests }: MarketListParams) {
  const navigation = useNavigation();
  return (market: PerpsMarketData, source_section: string) => {
    // A second press must not open the market's screen again.
    if (!navigation.isFocused()) return;
    const params: MarketDetailsParams = {
      market,
      source: SOURCE.PERP_MARKETS,
      source_section,
      ...(transactionActiveAbTests?.length && { transactionActiveAbTests }),
    };
    if (replacesMarket) navigation.dispatch((state) => CommonActions.reset(replaceMarket(state, params)));
    else navigation.dispatch(StackActions.push(PERPS.MARKET_DETAILS, params));
  };
}

/** Replaces the list, and the market screen from which it was opened, with the new market. */
function replaceMarket(state: NavigationState, params: MarketDetailsParams) {
  const below = state.routes.slice(0, -1);
  const kept = below.at(-1)?.name === PERPS.MARKET_DETAILS ? below.slice(0, -1) : below;
  return { ...state, routes: [...kept, { name: PERPS.MARKET_DETAILS, params }], index: kept.length };
}

export type PerpsMarketListEmptyStateProps = {
  description: string;
  ctaLabel: string;
  onCtaPress: () => void;
  ctaTestID?: string;
  containerTestID?: string;
};

export function PerpsMarketListEmptyState({
  description,
  ctaLabel,
  onCtaPress,
  ctaTestID,
  containerTestID,
}: PerpsMarketListEmptyStateProps) {
  const tw = useTailwind();
  return (
    <View style={[tw('flex-1 items-center justify-center'), { paddingBottom: 120 }]} testID={containerTestID}>
      <TabEmptyState
        icon={<Icon name="Search" size={IconSize.Xl} color={IconColor.IconMuted} />}
        description={description}
        actionButtonText={ctaLabel}
        onAction={onCtaPress}
        actionButtonProps={ctaTestID ? { testID: ctaTestID } : undefined}
      />
    </View>
  );
}
