import type { IconName } from '@nembra/design-system';
import type { TextKey } from '~/locales/i18n';

export const TabBarIconKey = {
  Wallet: 'Wallet',
  Browser: 'Browser',
  Actions: 'Actions',
  Trade: 'Trade',
  Activity: 'Activity',
  Setting: 'Setting',
  Rewards: 'Rewards',
  Trending: 'Trending',
  Money: 'Money',
  Ecosystem: 'Ecosystem',
  Yield: 'Yield',
} as const;
export type TabBarIconKey = (typeof TabBarIconKey)[keyof typeof TabBarIconKey];

export const ICON_BY_TAB_BAR_ICON_KEY: Record<TabBarIconKey, IconName> = {
  Wallet: 'Home',
  Browser: 'Explore',
  Actions: 'SwapVertical',
  Trade: 'SwapVertical',
  Activity: 'Activity',
  Setting: 'Setting',
  Rewards: 'NembraTuzoOutline',
  Trending: 'TrendUp',
  Money: 'Kusd',
  Ecosystem: 'Explore',
  Yield: 'Chart',
};

export const LABEL_BY_TAB_BAR_ICON_KEY: Record<TabBarIconKey, TextKey> = {
  Wallet: 'bottom_nav.home',
  Browser: 'bottom_nav.browser',
  Actions: 'bottom_nav.trade',
  Trade: 'bottom_nav.swap',
  Activity: 'bottom_nav.activity',
  Setting: 'bottom_nav.settings',
  Rewards: 'bottom_nav.rewards',
  Trending: 'bottom_nav.trending',
  Money: 'bottom_nav.money',
  Ecosystem: 'bottom_nav.ecosystem',
  Yield: 'bottom_nav.yield',
};

export const TAB_BAR_HEIGHT = 54;
