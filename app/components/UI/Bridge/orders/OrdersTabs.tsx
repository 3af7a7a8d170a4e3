import { AvatarNetwork, SelectButton, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { TabsBar } from '~/component-library/components/Tabs/TabsBar';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectAllowedChainRanking, selectOrdersNetworkFilter } from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { getNetworkBadgeSource } from '~/util/assets';
import { type OrdersPanel, OrdersTabPanel } from './OrdersTabPanel';
import { OrdersTabsSelectorsIDs as IDs } from './testIds';

const { MODALS } = RouteNames.BRIDGE;

export const OrdersTabKey = { OpenOrders: 'openOrders', History: 'history' } as const;
export type OrdersTabKey = (typeof OrdersTabKey)[keyof typeof OrdersTabKey];

export function OrdersTabs<Item>({ panels }: { panels: Record<OrdersTabKey, OrdersPanel<Item>> }) {
  const tw = useTailwind();
  const [active, setActive] = useState<OrdersTabKey>(OrdersTabKey.OpenOrders);
  const tabs = [
    { key: OrdersTabKey.OpenOrders, label: strings('bridge.tabs.open_orders'), testID: IDs.OPEN_ORDERS_TAB },
    { key: OrdersTabKey.History, label: strings('bridge.tabs.history'), testID: IDs.HISTORY_TAB },
  ];
  return (
    <View testID={IDs.CONTAINER} style={tw('-mx-2')}>
      <TabsBar
        tabs={tabs}
        activeIndex={tabs.findIndex(({ key }) => key === active)}
        onTabPress={(index) => setActive(tabs[index]?.key ?? OrdersTabKey.OpenOrders)}
        endAccessory={<OrdersNetworkFilter />}
        testID={IDs.TABS_BAR}
      />
      <OrdersTabPanel key={active} {...panels[active]} />
    </View>
  );
}

export function OrdersNetworkFilter() {
  const { navigate } = useNavigation<NavigationReference>();
  const chosen = useSelector(selectOrdersNetworkFilter);
  const network = useSelector((state: RootState) => selectAllowedChainRanking(state)).find(
    ({ chainId }) => chainId === chosen,
  );
  const name = network?.name ?? strings('bridge.all_networks');
  return (
    <SelectButton
      variant="bare"
      size="sm"
      testID={IDs.NETWORK_FILTER_BUTTON}
      accessibilityLabel={strings('wallet.network_filter', { networks: name })}
      startAccessory={
        network && (
          <AvatarNetwork
            name={name}
            src={getNetworkBadgeSource(network.chainId)}
            size="xs"
            testID={IDs.NETWORK_FILTER_AVATAR}
          />
        )
      }
      onPress={() => navigate(MODALS.ROOT, { screen: MODALS.NETWORK_LIST_MODAL, params: { filterTarget: 'orders' } })}
    >
      {name}
    </SelectButton>
  );
}
