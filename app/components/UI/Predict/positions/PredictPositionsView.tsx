/*
 * Shows the selected account's open positions or its history below a portfolio summary. One
 * usePredictPortfolio result, read with live price updates, feeds the summary, the open list and
 * the claimable positions handed to the history, so the three parts work from the same data. The
 * tab state decides which of the two lists is mounted, and a switch unmounts the other one. A
 * separate hook waits until the portfolio is no longer loading and then sends the view events
 * once. The open list picks between skeleton, rows, offline state and empty state.
 */
import { HeaderStandard, Screen, Skeleton, TabEmptyState, useTailwind } from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, View } from 'react-native';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { EngineHolder } from '~/core/Engine/holder';
import { useRefresh } from '~/hooks/useRefresh';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import type { PredictEntryPoint } from '../entry/entryPoint';
import { usePredictNavigation } from '../frame/usePredictNavigation';
import { PredictOfflineState } from '../parts/PredictOfflineState';
import { PredictPortfolioSummary } from '../portfolio/PredictPortfolioModule';
import { usePredictPortfolio } from '../portfolio/usePredictPortfolio';
import { isOpenPosition } from '../portfolio/usePredictPositions';
import { PredictPositionRow } from './PredictPositionRow';
import { TransactionsListView } from './TransactionsListView';

export const PredictPositionsViewSelectorsIDs = {
  CONTAINER: 'predict-positions-view',
  TABS: 'predict-positions-view-tabs',
  BACK_BUTTON: 'predict-positions-view-back-button',
} as const;
/**
 * LOADING_STATE and LIST exclude each other, because the skeleton replaces the scroll view. EMPTY
 * is drawn inside LIST. SKELETON_ROW is shared by the placeholder rows, so a lookup by that ID
 * finds three elements.
 */
export const PredictPositionsListSelectorsIDs = {
  LIST: 'predict-positions-list',
  LOADING_STATE: 'predict-positions-list-loading',
  SKELETON_ROW: 'predict-positions-list-skeleton-row',
  EMPTY: 'predict-positions-list-empty',
} as const;

/**
 * The order matters: the tab bar reports a press as an index, which is read back from this array.
 * Each key also completes a translation key, so 'open' needs the text predict.positions.open.
 */
const TABS = ['open', 'history'] as const;
const { PREDICT } = RouteNames;
const { ENTRY_POINT, PREDICT_SCREEN } = PredictEventValues;

/** The positions of the selected account, and its history. */
export function PredictPositionsView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  // The default serves only as the origin of a claim. usePositionsReport reads the parameter
  // itself, so a visit without an entry point is reported as undefined and not as
  // HOMEPAGE_BALANCE.
  const { entryPoint = ENTRY_POINT.HOMEPAGE_BALANCE } = useParams<{ entryPoint?: PredictEntryPoint }>();
  const [tab, setTab] = useState<(typeof TABS)[number]>('open');
  const portfolio = usePredictPortfolio({ livePriceUpdates: true });
  const { positions } = portfolio;
  usePositionsReport(tab, portfolio.isLoading);
  // Memoized because TransactionsListView lists this array as a dependency of its own memo. A new
  // array on each render would rebuild all the history's entries each time.
  const claimPending = useMemo(() => positions.filter(({ claimable }) => claimable), [positions]);
  return (
    <Screen
      isScrollable={false}
      hasGutter={false}
      testID={PredictPositionsViewSelectorsIDs.CONTAINER}
      header={
        <HeaderStandard
          title={strings('predict.positions.title')}
          onBack={goBack}
          backButtonProps={{ testID: PredictPositionsViewSelectorsIDs.BACK_BUTTON }}
        />
      }
    >
      <View style={tw('px-6 pb-3')}>
        <PredictPortfolioSummary
          portfolio={portfolio}
          claimOrigin={{ entryPoint, predictScreen: PREDICT_SCREEN.PREDICT_POSITIONS_SCREEN }}
        />
      </View>
      <TabsBar
        tabs={TABS.map((key) => ({ key, label: strings(`predict.positions.${key}`) }))}
        activeIndex={TABS.indexOf(tab)}
        onTabPress={(index) => setTab(TABS[index]!)}
        testID={PredictPositionsViewSelectorsIDs.TABS}
      />
      {tab === 'open' ? (
        <PredictPositionsList portfolio={portfolio} />
      ) : (
        <TransactionsListView claimPending={claimPending} />
      )}
    </Screen>
  );
}

/** Reports once per visit that the screen was viewed, and its history tab if it is open. */
function usePositionsReport(tab: (typeof TABS)[number], isLoading: boolean): void {
  const { entryPoint } = useParams<{ entryPoint?: PredictEntryPoint }>();
  // Lives as long as the mounted screen, so a later change of isLoading or of the tab does not
  // report again, while a new mount does.
  const [hasReported, setReported] = useState(false);
  // An effect event sees the tab and entry point of the latest render without making them
  // dependencies of the effect. The tab that counts is thus the one shown when loading ends.
  const report = useEffectEvent(() => {
    const { PredictController } = EngineHolder.context;
    PredictController.trackPositionsScreenViewed({ entryPoint });
    if (tab !== 'history') return;
    PredictController.trackPositionsTabViewed({
      entryPoint,
      predictFeedTab: PredictEventValues.PREDICT_FEED_TAB.HISTORY,
    });
  });
  // Waits for the portfolio, so nothing is reported if the user leaves while it still loads.
  // Setting hasReported runs the effect once more, and that run stops at the guard.
  useEffect(() => {
    if (isLoading || hasReported) return;
    setReported(true);
    report();
  }, [isLoading, hasReported]);
}

function PredictPositionsList({ portfolio }: { portfolio: ReturnType<typeof usePredictPortfolio> }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { navigateToMarketDetails } = usePredictNavigation();
  const { positions, isLoading, error, refetch } = portfolio;
  // Calls refetch without arguments, whatever useRefresh passes to it, and keeps its identity
  // until refetch itself changes.
  const latestRefetch = useCallback(() => refetch(), [refetch]);
  const { isRefreshing, refresh } = useRefresh(latestRefetch);
  const open = positions.filter(isOpenPosition);
  // The skeleton appears only if there is nothing to show. If open positions are already known,
  // the list stays in place while they load.
  if (isLoading && open.length === 0) return <PredictPositionsListSkeleton />;
  // Rows take precedence: with at least one open position, an error draws nothing here. With none,
  // an error leads to the offline state and its retry, and only a result without error says that
  // there are no positions. Both stay inside the scroll view, so pulling to refresh works there
  // too. The empty state's button navigates with pop, which returns to a market list already in
  // the stack instead of adding another.
  return (
    <ScrollView
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('px-6 py-3')}
      testID={PredictPositionsListSelectorsIDs.LIST}
    >
      {open.map((position) => (
        <PredictPositionRow
          key={position.id}
          position={position}
          onPress={() =>
            navigateToMarketDetails({
              marketId: position.marketId,
              title: position.title,
              image: position.icon,
              predictScreen: PREDICT_SCREEN.PREDICT_POSITIONS_SCREEN,
            })
          }
        />
      ))}
      {open.length > 0 ? null : error ? (
        <PredictOfflineState onRetry={refetch} />
      ) : (
        <View style={tw('items-center py-12')} testID={PredictPositionsListSelectorsIDs.EMPTY}>
          <TabEmptyState
            description={strings('predict.positions.nothing')}
            actionButtonText={strings('predict.positions.find')}
            onAction={() => navigate(PREDICT.MARKET_LIST, undefined, { pop: true })}
          />
        </View>
      )}
    </ScrollView>
  );
}

/**
 * Only React keys for the placeholder rows, never shown. The length sets how many rows are drawn.
 */
const PLACES = ['one', 'two', 'three'];

/**
 * Repeats the list's px-6 py-3 padding, so the content starts at the same place when the rows
 * replace it.
 */
function PredictPositionsListSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('px-6 py-3')} testID={PredictPositionsListSelectorsIDs.LOADING_STATE}>
      {PLACES.map((place) => (
        <View
          key={place}
          style={tw('min-h-18 flex-row items-center gap-3')}
          testID={PredictPositionsListSelectorsIDs.SKELETON_ROW}
        >
          <Skeleton width={40} height={40} twClassName="rounded-full" />
          <View style={tw('flex-1 gap-1')}>
            <Skeleton height={18} />
            <Skeleton width="70%" height={16} />
          </View>
          <View style={tw('items-end gap-1')}>
            <Skeleton width={64} height={18} />
            <Skeleton width={48} height={16} />
          </View>
        </View>
      ))}
    </View>
  );
}
