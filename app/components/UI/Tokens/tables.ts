import type { CaipAssetType } from '@nembra/primitives';
import type { ComponentType } from 'react';
import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    tokenList: TokenListTables;
  }
}

export type TokenListTables = {
  /** Above the tokens of the full list, from top to bottom. Each entry renders one row, or nothing. */
  offers: Table<ComponentType>;
  /**
   * Beside the name of a token that has to be activated before its first payment. Each entry renders a `Tag`, or
   * nothing.
   */
  marks: Table<ComponentType<{ token: { assetId: CaipAssetType; chainId: string } }>>;
};
