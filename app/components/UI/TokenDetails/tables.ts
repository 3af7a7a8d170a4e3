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
  /** At the end of the header, from left to right: a `ButtonIcon`, a badge or nothing. */
  headerButtons: Table<ComponentType<TokenPage>>;
  /** Above the token's activity, from top to bottom. Each draws nothing for a token that it is not about. */
  sections: Table<ComponentType<TokenPage>>;
  /**
   * Hooks for the buttons at the foot, from left to right, before "More". Nothing: this token has no such button. The
   * foot has room for three; those after them stand behind "More".
   */
  buttons: Table<(page: TokenPage) => TokenButton | undefined>;
  /** Hooks for the items behind "More", from top to bottom. */
  menuItems: Table<(page: TokenPage) => TokenMenuItem | undefined>;
};

/** What the page knows, for all that stands on it. */
export type TokenPage = {
  token: Token;
  network: TokenNetwork;
  market: TokenMarket;
  balance: TokenBalance;
  security: TokenSecurity;
  /** Warns before the action, where the token is not judged safe, and runs it only if the user goes on. */
  guardTokenAction: GuardTokenAction;
  track(action: TokenDetailsAction): void;
  /** Whether insights into the token's market stand on the page, once that is known. */
  tellInsights(areShown: boolean): void;
  openSheet(sheet: TokenPageSheet): void;
};

export type TokenPageSheet = 'more' | 'share' | 'network' | 'oddCoin' | 'restricted';

/** Without `onPress` it rests. The first that does not is the main one. */
export type TokenButton = {
  label: string;
  iconName: IconName;
  onPress?: () => void;
  /** It buys, sells or swaps: the page counts the press, and guards the action. */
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
