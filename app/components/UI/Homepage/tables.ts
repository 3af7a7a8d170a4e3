import type { ComponentType } from 'react';
import type { Holdings } from '~/hooks/useHoldings';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import type { Table } from '~/util/tables';
import type { HomepageActionButtonId } from './actions/buttons';
import type { HomepageAction } from './actions/HomepageActionButton';
import type { BalanceBreakdownSlice, SliceKey } from './breakdown/slices';
import type { HomepageSectionProps } from './sections/HomepageSectionWrapper';

declare module '~/util/tables' {
  interface Hubs {
    home: HomeTables;
  }
}

export type HomeTables = {
  /** At the end of the header, from left to right: each a `ButtonIcon`. */
  headerButtons: Table<ComponentType>;
  /** The places where money is. Their order, words and colours are the breakdown's. */
  slices: Table<BreakdownSource, SliceKey>;
  /** What the buttons of the grid start. Their order, words and icons are the grid's. */
  actions: Table<HomepageAction, HomepageActionButtonId>;
  /** Below the buttons, the most urgent first. Each draws one banner without margins, or nothing. */
  notices: Table<ComponentType>;
  /** From top to bottom, each in a `HomepageSectionWrapper`. */
  sections: Table<ComponentType<HomepageSectionProps>>;
};

export type BreakdownSource = {
  /** Staked coins and lending receipts are among the tokens: no other slice may count those again. */
  useSlice(holdings: Holdings): BalanceBreakdownSlice;
  /** What a press on its row does. */
  open?(navigate: NavigationReference['navigate']): void;
  /** What the money earns there. */
  ApyTag?: ComponentType<{ testID: string; skeletonTestID: string }>;
};
