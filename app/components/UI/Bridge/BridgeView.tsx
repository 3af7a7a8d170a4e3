import { Screen, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ComponentType, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { TabSwipe } from '~/component-library/components/Tabs/TabsList';
import { strings } from '~/locales/i18n';
import { BridgeTabKey } from '~/util/swaps';
import { SwapDiscoveryProvider } from './discovery/SwapDiscoveryFeed';
import { BridgeMarketView } from './market/BridgeMarketView';
import { BridgeLimitOrderView } from './orders/BridgeLimitOrderView';
import { BridgeRecurringBuyView } from './orders/BridgeRecurringBuyView';
import { selectBridgeLimitOrderTabEnabledFlag, selectBridgeRecurringBuyTabEnabledFlag } from './orders/flags';
import { SellSeveral } from './SellSeveral';
import { BridgeTabsSelectorsIDs, BridgeViewSelectorsIDs } from './testIds';
import { useBridgeInputs } from './useBridgeInputs';

const VIEWS: Record<BridgeTabKey, ComponentType> = {
  [BridgeTabKey.Market]: BridgeMarketView,
  [BridgeTabKey.Limit]: BridgeLimitOrderView,
  [BridgeTabKey.Recurring]: BridgeRecurringBuyView,
};

/** Swaps one token for another, on one chain or across two. */
export function BridgeView() {
  const { goBack } = useNavigation();
  useBridgeInputs();
  return (
    <SwapDiscoveryProvider>
      <Screen
        testID={BridgeViewSelectorsIDs.CONTAINER}
        title={strings('bridge.title')}
        onBack={goBack}
        headerEndAccessory={<SellSeveral />}
        isScrollable={false}
        hasGutter={false}
      >
        <TradingModes />
      </Screen>
    </SwapDiscoveryProvider>
  );
}

function TradingModes() {
  const tw = useTailwind();
  const hasLimit = useSelector(selectBridgeLimitOrderTabEnabledFlag);
  const hasRecurring = useSelector(selectBridgeRecurringBuyTabEnabledFlag);
  const [chosen, setChosen] = useState<BridgeTabKey>(BridgeTabKey.Market);
  const keys = [
    BridgeTabKey.Market,
    ...(hasLimit ? [BridgeTabKey.Limit] : []),
    ...(hasRecurring ? [BridgeTabKey.Recurring] : []),
  ];
  if (keys.length === 1) return <BridgeMarketView />;

  const active = Math.max(0, keys.indexOf(chosen));
  const goTo = (index: number) => setChosen((current) => keys[index] ?? current);
  // Only the visible tab is mounted, because all tabs share one quote controller.
  const Mode = VIEWS[keys[active] ?? BridgeTabKey.Market];
  return (
    <View style={tw('flex-1')}>
      <TabsBar
        tabs={keys.map((key) => ({ key, label: strings(`bridge.tabs.${key}`) }))}
        activeIndex={active}
        onTabPress={goTo}
        style={tw('mb-3')}
        testID={BridgeTabsSelectorsIDs.TABS}
      />
      <TabSwipe onStep={(step) => goTo(active + step)}>
        <Mode />
      </TabSwipe>
    </View>
  );
}
