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
  /** At the end of the header, from left to right. Each entry renders a `ButtonIcon`. */
  headerButtons: Table<ComponentType>;
  /** Areas that hold money. The breakdown defines their order, labels and colours. */
  slices: Table<BreakdownSource, SliceKey>;
  /** Actions of the grid's buttons. The grid defines their order, labels and icons. */
  actions: Table<HomepageAction, HomepageActionButtonId>;
  /** Below the buttons, most urgent first. Each entry renders one banner without margins, or nothing. */
  notices: Table<ComponentType>;
  /** From top to bottom. Each section renders a `HomepageSectionWrapper`. */
  sections: Table<ComponentType<HomepageSectionProps>>;
};

export type BreakdownSource = {
  /** The tokens slice includes staked coins and lending receipts: no other slice may count them again. */
  useSlice(holdings: Holdings): BalanceBreakdownSlice;
  /** Handles a press on the slice's row. */
  open?(navigate: NavigationReference['navigate']): void;
  /** Shows the yearly rate that the money earns there. */
  ApyTag?: ComponentType<{ testID: string; skeletonTestID: string }>;
};
