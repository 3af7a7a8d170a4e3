import { useTailwind } from '@nembra/design-system';
import type { PredictMarketRecord, PredictPositionRecord } from '@nembra/predict-controller';
import { useState } from 'react';
import { View } from 'react-native';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import type { BuyPress } from '../entry/useBuyPress';
import { PredictGameOutcomesTab } from '../sports/PredictGameOutcomesTab';
import { PREDICT_GAME_DETAILS_CONTENT_TEST_IDS as gameIds, PredictMarketDetailsSelectorsIDs as ids } from '../testIds';
import { MarketDetailsAbout } from './MarketDetailsAbout';
import { MarketDetailsOutcomes } from './MarketDetailsOutcomes';
import { MarketDetailsPositions } from './MarketDetailsPositions';
import { ResolutionDetailsButton } from './ResolutionDetailsButton';
import { useOpenedReport } from './useOpenedReport';

type TabKey = 'positions' | 'outcomes' | 'about';
export type MarketDetailsProps = {
  market: PredictMarketRecord;
  positions: readonly PredictPositionRecord[];
  onBuyPress: BuyPress | undefined;
};

/** Tabs for the user's positions, the outcomes and the rules. */
export function MarketDetailsTabs({ market, positions, onBuyPress }: MarketDetailsProps) {
  const [chosen, setChosen] = useState<TabKey>();
  const tabs: TabKey[] = [...(positions.length > 0 ? (['positions'] as const) : []), 'outcomes', 'about'];
  // The selected tab may be gone, for example after the last position was sold.
  const tab = chosen && tabs.includes(chosen) ? chosen : tabs[0]!;
  useOpenedReport(market, tab);
  return (
    <>
      <MarketDetailsTabBar tabs={tabs} active={tab} onPress={setChosen} />
      {tab === 'positions' ? (
        <View testID={market.game && gameIds.GAME_PICK}>
          <MarketDetailsPositions market={market} positions={positions} />
        </View>
      ) : null}
      {tab === 'about' ? (
        <View>
          <MarketDetailsAbout market={market} />
          <ResolutionDetailsButton />
        </View>
      ) : null}
      {tab !== 'outcomes' ? null : market.game ? (
        <PredictGameOutcomesTab outcomes={market.outcomes} game={market.game} onBuyPress={onBuyPress} />
      ) : (
        <MarketDetailsOutcomes market={market} onBuyPress={onBuyPress} />
      )}
    </>
  );
}

type TabBarProps = { tabs: readonly TabKey[]; active: TabKey; onPress: (tab: TabKey) => void };

function MarketDetailsTabBar({ tabs, active, onPress }: TabBarProps) {
  const tw = useTailwind();
  return (
    <View style={tw('-mx-6')}>
      <TabsBar
        tabs={tabs.map((key) => ({ key, label: strings(`predict.market_details.tab_${key}`) }))}
        activeIndex={tabs.indexOf(active)}
        onTabPress={(index) => onPress(tabs[index]!)}
        testID={ids.TABS}
      />
    </View>
  );
}
