import type { IconName } from '@nembra/design-system';
import type { ComponentType } from 'react';
import type { GuardTokenAction, TokenSecurity } from '~/components/UI/TokenSecurity';
import type { Table } from '~/util/tables';
import type { TokenBalance } from './facts/useTokenBalance';
import type { TokenNetwork } from './facts/useTokenNetwork';
import type { TokenMarket } from './price/useTokenMarket';
import type { TokenDetailsAction } from './tracking';
import type { Token } from './useToken';

declare module '~/util/tables' {
  interface Hubs {
    tokenPage: TokenPageTables;
  }
}

export type TokenPageTables = {
  /** At the end of the header, from left to right. Each entry renders a `ButtonIcon`, a badge or nothing. */
  headerButtons: Table<ComponentType<TokenPage>>;
  /**
   * Above the token's activity, from top to bottom. A section renders nothing for a token that it does not apply to.
   */
  sections: Table<ComponentType<TokenPage>>;
  /**
   * Hooks for the footer's buttons, from left to right, before "More". A hook returns undefined when the token has no
   * such button. Three buttons fit; the others go into the "More" menu.
   */
  buttons: Table<(page: TokenPage) => TokenButton | undefined>;
  /** Hooks for the items of the "More" menu, from top to bottom. */
  menuItems: Table<(page: TokenPage) => TokenMenuItem | undefined>;
};

/** The data and actions that the page gives to its entries. */
export type TokenPage = {
  token: Token;
  network: TokenNetwork;
  market: TokenMarket;
  balance: TokenBalance;
  security: TokenSecurity;
  /** Runs the action, after a warning when the token is not rated safe. */
  guardTokenAction: GuardTokenAction;
  track(action: TokenDetailsAction): void;
  /** Reports whether the page shows market insights, once that is known. */
  tellInsights(areShown: boolean): void;
  openSheet(sheet: TokenPageSheet): void;
};

export type TokenPageSheet = 'more' | 'share' | 'network' | 'oddCoin' | 'restricted';

/** Disabled without `onPress`. The first enabled button is the primary one. */
export type TokenButton = {
  label: string;
  iconName: IconName;
  onPress?: () => void;
  /** The button buys, sells or swaps: the page reports the press and guards the action. */
  isTrade?: boolean;
};

/** The menu closes before `onPress` is called. */
export type TokenMenuItem = {
  label: string;
  iconName: IconName;
  testID: string;
  isDisabled?: boolean;
  onPress: () => void;
};
