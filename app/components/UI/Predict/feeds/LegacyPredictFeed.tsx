import { Screen, Text, TextVariant, useTailwind } from '@nembra/design-system';
import {
  PredictEventValues,
  PredictWimbledonTabSchema,
  parse,
  unwrapRemoteFeatureFlag,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createSelector } from 'reselect';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import { selectPredictHotTabEnabledFlag } from '~/selectors/featureFlagController/predict';
import { useParams } from '~/util/navigation/navUtils';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import type { PredictMarketListParams } from '../frame/usePredictNavigation';
import { PredictOnItsWay } from '../money/PredictOnItsWay';
import { PredictHeader } from '../parts/PredictHeader';
import { PredictBalance } from '../portfolio/PredictBalance';
import { WithdrawUnavailableSheet } from '../portfolio/WithdrawUnavailableSheet';
import { usePredictMarketData } from '../queries/useMarketLists';
import { PredictFeedSelectorsIDs as ids } from '../testIds';
import { describeEmptyCategory, MarketCards } from './MarketCards';
import { MarketSearchOverlay } from './MarketSearchOverlay';
import { deduplicateSeriesMarkets } from './marketFilters';
import { useFeedReport } from './PredictFeedScreen';
import { PREDICT_BASE_TABS, PREDICT_HOT_TAB, PREDICT_WIMBLEDON_TAB, type PredictTab } from './tabs';

const selectWimbledon = createSelector([selectRemoteFeatureFlags], ({ predictWimbledonTab }) =>
  parse(PredictWimbledonTabSchema, unwrapRemoteFeatureFlag(predictWimbledonTab), { enabled: false }),
);

export function PredictFeedHeader({ onDepositWalletWithdrawPress }: { onDepositWalletWithdrawPress: () => void }) {
  const tw = useTailwind();
  return (
    <View style={tw('px-6')}>
      <PredictOnItsWay />
      <PredictBalance onDepositWalletWithdrawPress={onDepositWalletWithdrawPress} />
    </View>
  );
}

type TabBarProps = { tabs: readonly PredictTab[]; activeIndex: number; onTabPress: (index: number) => void };

export function PredictFeedTabBar({ tabs, activeIndex, onTabPress }: TabBarProps) {
  return (
    <TabsBar
      tabs={tabs.map(({ key, labelKey }) => ({ key, label: strings(labelKey) }))}
      activeIndex={activeIndex}
      onTabPress={onTabPress}
      testID={ids.TABS}
    />
  );
}

/** All markets by category. The start screen while the newer home is off, and the target of links to a category. */
export function LegacyPredictFeed() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { tab: tabKey, tabId, feedId, query, entryPoint } = useParams<PredictMarketListParams>();
  const hasHotTab = useSelector(selectPredictHotTabEnabledFlag);
  const wimbledon = useSelector(selectWimbledon);
  const tabs = useMemo(
    () => [
      ...(hasHotTab ? [PREDICT_HOT_TAB] : []),
      ...(wimbledon.enabled ? [PREDICT_WIMBLEDON_TAB] : []),
      ...PREDICT_BASE_TABS,
    ],
    [hasHotTab, wimbledon.enabled],
  );
  const [activeKey, setActiveKey] = useState(tabKey || tabId || feedId);
  const [isExplaining, setExplaining] = useState(false);
  const [isSearching, setSearching] = useState(Boolean(query));
  const closeSearch = useCallback(() => setSearching(false), []);
  const found = tabs.findIndex(({ key }) => key === activeKey);
  const activeIndex = found < 0 ? tabs.findIndex(({ key }) => key === 'trending') : found;
  const tab = tabs[activeIndex]!;
  useFeedReport({ feedId: 'market_list', tabId: tab.key, entryPoint });

  return (
    <View style={tw('flex-1')}>
      <Screen
        isScrollable={false}
        hasGutter={false}
        testID={ids.CONTAINER}
        header={<PredictHeader onBack={goBack} onSearch={() => setSearching(true)} testIDs={ids} />}
      >
        <Text variant={TextVariant.PageHeading} accessibilityRole="header" style={tw('px-6 pb-3')}>
          {strings('predict.title')}
        </Text>
        <PredictFeedHeader onDepositWalletWithdrawPress={() => setExplaining(true)} />
        <PredictFeedTabBar
          tabs={tabs}
          activeIndex={activeIndex}
          onTabPress={(index) => setActiveKey(tabs[index]?.key)}
        />
        <CategoryMarkets
          key={tab.key}
          tab={tab}
          customQueryParams={tab === PREDICT_WIMBLEDON_TAB ? wimbledon.customQueryParams : undefined}
        />
      </Screen>
      {isExplaining ? <WithdrawUnavailableSheet onClose={() => setExplaining(false)} /> : null}
      {isSearching ? <MarketSearchOverlay initialQuery={query} onClose={closeSearch} /> : null}
    </View>
  );
}

function CategoryMarkets({ tab, customQueryParams }: { tab: PredictTab; customQueryParams?: string }) {
  const { marketData, ...list } = usePredictMarketData({
    category: tab.key,
    customQueryParams,
    refine: deduplicateSeriesMarkets,
  });
  return (
    <MarketCards
      {...list}
      markets={marketData}
      emptyText={describeEmptyCategory(strings(tab.labelKey))}
      entryPoint={PredictEventValues.ENTRY_POINT.PREDICT_FEED}
      predictFeedTab={tab.key}
      hasRoomAbove
    />
  );
}
