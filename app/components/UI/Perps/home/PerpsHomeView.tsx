import {
  ButtonIcon,
  FontWeight,
  HeaderStandard,
  LARGEST_SCALE_IN_BAR,
  Screen,
  SectionDivider,
  Text,
  useTailwind,
} from '@nembra/design-system';
import { isExitOrder, PERPS_EVENT_PROPERTY, PERPS_EVENT_VALUE, type PerpsMarketData } from '@nembra/perps-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import { useTexts } from '~/locales/useTexts';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { SectionErrorBoundary } from '~/util/errorBoundary';
import { useParams } from '~/util/navigation/navUtils';
import { openTable } from '~/util/tables';
import { TraceName, TraceOperation } from '~/util/trace';
import { isVornDistribution } from '~/util/vorn';
import { openPerpsModeSelection } from '../choices/modeSelection';
import { PerpsNetworkBadge, PerpsProviderSelectorSheet } from '../choices/PerpsProviderSelector';
import { type MarketListParams, usePerpsNavigation } from '../frame/usePerpsNavigation';
import { usePerpsScreenTrace } from '../frame/usePerpsScreenTrace';
import { PerpsTradeRows, useRecentTrades } from '../history/RecentTrades';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { usePerpsLiveOrders, usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import {
  filterAndSortMarkets,
  filterMarketsByCategory,
  getCategoryLabel,
  getPresentCategories,
} from '../markets/marketRules';
import { PerpsRowPlaceholder } from '../markets/PerpsRowPlaceholder';
import { useHasNewMarkets, useNowOnScreenFocus } from '../markets/useMarketList';
import { PerpsProgressBar } from '../money/PerpsProgressBar';
import { WithdrawSheet } from '../money/WithdrawSheet';
import { PerpsCard } from '../parts/PerpsCard';
import { PerpsServiceStatusBanner } from '../parts/PerpsServiceStatusBanner';
import { PerpsCancelAllOrdersSheet } from '../position/BatchSheets';
import { PerpsHomeViewSelectorsIDs as ids } from '../testIds';
import {
  getRecentlyAdded,
  getTopMovers,
  PerpsMarketCategorySection,
  PerpsProductsSection,
  PerpsRecentlyAddedSection,
  PerpsTopMovers,
} from './discovery';
import { PerpsBalance } from './PerpsBalance';
import {
  FirstFew,
  type PerpsHomeSectionEntry,
  PerpsHomeSectionFrame,
  PerpsHomeSectionList,
  type PerpsMoreItem,
  PerpsMoreSection,
} from './PerpsHomeSection';
import { PerpsWatchlistMarkets } from './PerpsWatchlistMarkets';

const homeSections = openTable('perps', 'homeSections');
const { SECTION_NAME } = PERPS_EVENT_VALUE;
const SOURCE = 'perps_home';
const OWN_AT_FIRST = 10;
const EXPLORED = [
  ['crypto', SECTION_NAME.EXPLORE_CRYPTO],
  ['commodity', SECTION_NAME.EXPLORE_COMMODITIES],
  ['stock', SECTION_NAME.EXPLORE_STOCKS],
  ['forex', SECTION_NAME.EXPLORE_FOREX],
] as const;

/** The perps home: the user's balance and positions, and the markets. */
export function PerpsHomeView() {
  const tw = useTailwind();
  const { goBack, canGoBack, navigate } = useNavigation<NavigationReference>();
  const perpsNavigation = usePerpsNavigation();
  const [isChoosingProvider, setChoosingProvider] = useState(false);
  const [isCancellingAll, setCancellingAll] = useState(false);
  const [isWithdrawing, setWithdrawing] = useState(false);
  const ways = useMemo<Ways>(
    () => ({
      seeAll: (params = {}) => perpsNavigation.navigateToMarketList({ source: SOURCE, ...params }),
      openFrom: (source_section) => (market) =>
        perpsNavigation.navigateToMarketDetails({ market, source: SOURCE, source_section }),
    }),
    [perpsNavigation],
  );

  const moreItems: PerpsMoreItem[] = [
    {
      label: strings('perps.home.all_markets'),
      startIconName: 'List',
      onPress: () => ways.seeAll(),
      testID: 'perps-more-all-markets',
    },
    {
      label: strings('perps.transactions.title'),
      startIconName: 'Clock',
      onPress: perpsNavigation.navigateToTransactions,
      testID: 'perps-more-transactions',
    },
    {
      label: strings('perps.mode_selection.title'),
      startIconName: 'Setting',
      onPress: () => openPerpsModeSelection({ navigate }, { entry: 'perps_home', source: SOURCE }),
      testID: 'perps-more-mode',
    },
    ...(isVornDistribution()
      ? []
      : [
          {
            label: strings('perps.home.how_perps_work'),
            startIconName: 'Book' as const,
            onPress: () => navigate(RouteNames.PERPS.TUTORIAL),
            testID: 'perps-more-tutorial',
          },
        ]),
  ];

  const own = useOwnSections(() => setCancellingAll(true));
  const { sections: ofMarkets, isLoading } = useMarketSections(ways);
  const others = [...ofMarkets, useRecentActivity()];
  useScreenReport([...own, ...others], isLoading);
  usePerpsScreenTrace({
    traceName: TraceName.PerpsHomeView,
    op: TraceOperation.PerpsOperation,
    startCondition: true,
    endConditions: [!isLoading],
  });

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        scrollTestID={ids.SCROLL_CONTENT}
        header={
          <HeaderStandard
            onBack={() => (canGoBack() ? goBack() : perpsNavigation.navigateToWallet())}
            backButtonProps={{ testID: ids.BACK_BUTTON }}
            endAccessory={
              <ButtonIcon
                iconName="Search"
                accessibilityLabel={strings('perps.home.search')}
                onPress={() => ways.seeAll()}
                testID={ids.SEARCH_BUTTON}
              />
            }
          >
            <View style={tw('flex-1 flex-row items-center gap-3')}>
              <Text
                fontWeight={FontWeight.Bold}
                maxFontSizeMultiplier={LARGEST_SCALE_IN_BAR}
                accessibilityRole="header"
                testID={ids.HOME_HEADING}
              >
                {strings('perps.home.title')}
              </Text>
              <PerpsNetworkBadge onPress={() => setChoosingProvider(true)} />
            </View>
          </HeaderStandard>
        }
      >
        <PerpsServiceStatusBanner />
        <PerpsBalance onWithdraw={() => setWithdrawing(true)} />
        <PerpsProgressBar />
        <PerpsHomeSectionList sections={own} />
        {homeSections.lines().map(([name, Section]) => (
          <SectionErrorBoundary key={name} label={name}>
            <Section />
          </SectionErrorBoundary>
        ))}
        <PerpsHomeSectionList sections={others} />
        <SectionDivider />
        <PerpsMoreSection items={moreItems} />
      </Screen>
      {isWithdrawing ? <WithdrawSheet onClose={() => setWithdrawing(false)} /> : null}
      {isCancellingAll ? <PerpsCancelAllOrdersSheet onClose={() => setCancellingAll(false)} /> : null}
      {isChoosingProvider ? <PerpsProviderSelectorSheet onClose={() => setChoosingProvider(false)} /> : null}
    </View>
  );
}

type Ways = {
  seeAll: (params?: MarketListParams) => void;
  openFrom: (section: string) => (market: PerpsMarketData) => void;
};

/** The user's positions, orders and trades. They change with every price. */
function useOwnSections(onCancelAll: () => void): PerpsHomeSectionEntry[] {
  const { navigateToPositions, navigateToOrderDetails } = usePerpsNavigation();
  const { positions, isInitialLoading: arePositionsLoading } = usePerpsLivePositions({ throttleMs: 1_000 });
  const { orders, isInitialLoading: areOrdersLoading } = usePerpsLiveOrders({ throttleMs: 1_000 });
  // "Cancel all" keeps the exits of positions, so those alone do not count.
  const canCancelAll = orders.some((order) => !isExitOrder(order));
  return [
    {
      key: SECTION_NAME.POSITIONS,
      visible: arePositionsLoading || positions.length > 0,
      content: (
        <PerpsHomeSectionFrame
          title={strings('perps.home.positions')}
          action={{ label: strings('perps.home.see_all'), onPress: navigateToPositions }}
        >
          {arePositionsLoading ? <PerpsRowPlaceholder count={1} /> : null}
          <FirstFew most={OWN_AT_FIRST}>
            {positions.map((position) => (
              <PerpsCard key={position.symbol} position={position} source={SOURCE} />
            ))}
          </FirstFew>
        </PerpsHomeSectionFrame>
      ),
    },
    {
      key: SECTION_NAME.ORDERS,
      visible: areOrdersLoading || orders.length > 0,
      content: (
        <PerpsHomeSectionFrame
          title={strings('perps.home.orders')}
          action={canCancelAll ? { label: strings('perps.home.cancel_all'), onPress: onCancelAll } : undefined}
        >
          {areOrdersLoading ? <PerpsRowPlaceholder count={1} /> : null}
          <FirstFew most={OWN_AT_FIRST}>
            {orders.map((order) => (
              <PerpsCard key={order.orderId} order={order} onPress={() => navigateToOrderDetails({ order })} />
            ))}
          </FirstFew>
        </PerpsHomeSectionFrame>
      ),
    },
  ];
}

function useRecentActivity(): PerpsHomeSectionEntry {
  const { navigateToTransactions } = usePerpsNavigation();
  const { trades, isLoading } = useRecentTrades();
  return {
    key: SECTION_NAME.RECENT_ACTIVITY,
    visible: isLoading || trades.length > 0,
    content: (
      <PerpsHomeSectionFrame
        title={strings('perps.home.recent_activity')}
        action={{ label: strings('perps.home.see_all'), onPress: navigateToTransactions }}
      >
        {isLoading ? <PerpsRowPlaceholder count={1} /> : <PerpsTradeRows trades={trades} />}
      </PerpsHomeSectionFrame>
    ),
  };
}

/** The market sections. Memoized by the market list, so that a position's price update does not render them again. */
function useMarketSections({ seeAll, openFrom }: Ways): { sections: PerpsHomeSectionEntry[]; isLoading: boolean } {
  const { markets: marketData, isLoading } = usePerpsMarkets();
  const hasNewMarkets = useHasNewMarkets();
  const now = useNowOnScreenFocus();
  const texts = useTexts();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels depend on the language.
  const sections = useMemo(() => {
    const markets = filterAndSortMarkets({ marketData, showZeroVolume: false });
    const categories = getPresentCategories(markets);
    const added = hasNewMarkets ? getRecentlyAdded(markets, now) : [];
    const hasMovers = getTopMovers(markets, 'gainers').length + getTopMovers(markets, 'losers').length > 0;
    const explored = EXPLORED.map(([id, key]) => {
      const ofKind = filterMarketsByCategory(markets, id);
      return {
        key,
        visible: isLoading || ofKind.length > 0,
        content: isLoading ? (
          <PerpsHomeSectionFrame title={getCategoryLabel(id)}>
            <PerpsRowPlaceholder count={3} />
          </PerpsHomeSectionFrame>
        ) : (
          <PerpsMarketCategorySection
            title={getCategoryLabel(id)}
            markets={ofKind}
            onOpen={openFrom(key)}
            onSeeAll={() => seeAll({ defaultMarketTypeFilter: id })}
          />
        ),
      };
    });
    return [
      {
        key: SECTION_NAME.WATCHLIST,
        visible: !isLoading,
        content: (
          <PerpsWatchlistMarkets
            markets={markets}
            source={SOURCE}
            source_section={SECTION_NAME.WATCHLIST}
            onSeeAll={() => seeAll({ showWatchlistOnly: true })}
          />
        ),
      },
      {
        key: SECTION_NAME.PRODUCTS,
        visible: categories.length > 1,
        content: (
          <PerpsProductsSection categories={categories} onOpen={(id) => seeAll({ defaultMarketTypeFilter: id })} />
        ),
      },
      {
        key: SECTION_NAME.TOP_MOVERS,
        visible: hasMovers,
        content: <PerpsTopMovers markets={markets} onOpen={openFrom(SECTION_NAME.TOP_MOVERS)} />,
      },
      ...explored,
      {
        key: 'recently_added',
        visible: added.length > 0,
        content: <PerpsRecentlyAddedSection markets={added} onOpen={openFrom('recently_added')} />,
      },
    ];
  }, [marketData, isLoading, hasNewMarkets, now, texts, seeAll, openFrom]);
  return { sections, isLoading };
}

/** Reports once which sections the user saw. */
function useScreenReport(sections: readonly PerpsHomeSectionEntry[], isLoading: boolean): void {
  const { track } = usePerpsAnalyticsTracker();
  const { source } = useParams<{ source?: string }>();
  const hasReported = useRef(false);
  const shown = [SECTION_NAME.BALANCE, ...sections.filter(({ visible }) => visible).map(({ key }) => key)].join();
  useEffect(() => {
    if (isLoading || hasReported.current) return;
    hasReported.current = true;
    track(KestlyticsEvents.PERPS_SCREEN_VIEWED, {
      [PERPS_EVENT_PROPERTY.SCREEN_TYPE]: 'homescreen',
      ...(source && { [PERPS_EVENT_PROPERTY.SOURCE]: source }),
      sections: shown.split(','),
    });
  }, [isLoading, shown, source, track]);
}
