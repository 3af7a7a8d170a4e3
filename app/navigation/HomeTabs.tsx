import { type BottomTabBarProps, createBottomTabNavigator } from '@react-navigation/bottom-tabs';
import type { ComponentType } from 'react';
import { ActivityTab } from '~/components/UI/Activity/routes';
import { BrowserFlow } from '~/components/UI/Browser/routes';
import { ExploreHome } from '~/components/UI/Explore/routes';
import { MoneyTabScreenStack } from '~/components/UI/Money/routes';
import { RewardsTab } from '~/components/UI/Rewards/routes';
import { isTabBarVisible, TabBar, TabBarIconKey } from '~/components/UI/TabBar';
import { EcosystemPage } from '~/components/UI/VornEcosystem';
import { VornSwapPage } from '~/components/UI/VornTrade';
import { YieldView } from '~/components/UI/VornYield';
import { WalletView } from '~/screens/Wallet';
import { screenLayout } from '~/util/errorBoundary';
import { createStack } from '~/util/navigation/createStack';
import { isVornDistribution } from '~/util/vorn';
import { NavigationHolder } from './NavigationHolder';
import { type RouteName, RouteNames } from './routes';

/** In points: large enough for an item with its label. */
const MENU_HOLE = 60;

type Tab = {
  getComponent: () => ComponentType;
  /** The tab's item in the bar. A tab without one is opened from other screens. */
  item?: TabBarIconKey;
  /** False for a tab that this build does not include. */
  isOffered?: boolean;
};

const WalletTabStackFlow = createStack({
  [RouteNames.WALLET_VIEW]: { getComponent: () => WalletView, options: { animation: 'none' } },
});

const WalletTab = createStack({ [RouteNames.WALLET.TAB_STACK_FLOW]: { getComponent: () => WalletTabStackFlow } });

/** The tabs, in the order of the bar. */
const ALL_TABS: { [Name in RouteName]?: Tab } = {
  [RouteNames.WALLET.HOME]: {
    getComponent: () => WalletTab,
    item: TabBarIconKey.Wallet,
  },
  [RouteNames.ECOSYSTEM]: {
    getComponent: () => EcosystemPage,
    item: TabBarIconKey.Ecosystem,
    isOffered: isVornDistribution(),
  },
  [RouteNames.VORN_SWAP]: {
    getComponent: () => VornSwapPage,
    // Without VORN, the item only opens its menu.
    item: TabBarIconKey.Trade,
  },
  [RouteNames.YIELD]: {
    getComponent: () => YieldView,
    item: TabBarIconKey.Yield,
    isOffered: isVornDistribution(),
  },
  [RouteNames.TRANSACTIONS_VIEW]: { getComponent: () => ActivityTab, item: TabBarIconKey.Activity },
  [RouteNames.TRENDING_VIEW]: { getComponent: () => ExploreHome },
  [RouteNames.BROWSER.HOME]: { getComponent: () => BrowserFlow },
  [RouteNames.MONEY.ROOT]: { getComponent: () => MoneyTabScreenStack },
  [RouteNames.REWARDS_VIEW]: { getComponent: () => RewardsTab },
};

const TABS = Object.fromEntries(Object.entries(ALL_TABS).filter(([, { isOffered }]) => isOffered !== false));

/** Menus of the bar's items that offer more than their own tab. */
const menus = {
  [RouteNames.VORN_SWAP]: {
    isAlone: !isVornDistribution(),
    open: ({ x, y }: { x: number; y: number }) =>
      NavigationHolder.navigation?.navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, {
        screen: RouteNames.SHEET.TRADE_WALLET_ACTIONS,
        params: { circleX: x, circleY: y, circleSize: MENU_HOLE },
      }),
  },
};

const { Navigator, Screen } = createBottomTabNavigator();

const items = Object.fromEntries(Object.entries(TABS).map(([name, { item }]) => [name, item]));
// With a single item there is nothing to choose, so the bar is hidden.
const hasChoice = Object.values(items).filter(Boolean).length > 1;

function Tabs() {
  return (
    <Navigator screenOptions={{ headerShown: false }} screenLayout={screenLayout} tabBar={drawTabBar}>
      {Object.entries(TABS).map(([name, { getComponent }]) => (
        <Screen key={name} name={name} getComponent={getComponent} />
      ))}
    </Navigator>
  );
}

export const HomeTabs = Object.assign(Tabs, { screens: TABS });

function drawTabBar({ state, navigation, insets }: BottomTabBarProps) {
  return hasChoice && isTabBarVisible(state) ? (
    <TabBar state={state} navigation={navigation} insets={insets} items={items} menus={menus} />
  ) : null;
}
