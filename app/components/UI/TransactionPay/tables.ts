import type { TransactionType } from '@nembra/transaction-controller';
import type { ComponentType } from 'react';
import type { PayToken } from '~/selectors/payTokens';
import type { Table } from '~/util/tables';
import type { PayWithSectionConfig } from './payWith/types';

declare module '~/util/tables' {
  interface Hubs {
    pay: PayTables;
  }
}

export type PayTables = {
  /** Hooks, all called while the pay-with sheet is open. Their sections stand in this order; one that does not apply is null. */
  sections: Table<() => PayWithSectionConfig | null>;
  /** Hooks. Each gives what is called with a chosen token in place of the pay controller. */
  tokenHandlers: Table<() => (token: PayToken) => void, TransactionType>;
  /** Hooks. Each tells which of the user's tokens can pay for such a transaction. Without a line all can. */
  payable: Table<() => (token: PayToken) => boolean, TransactionType>;
  /** The row that tells which account pays, where it differs. */
  accountRows: Table<ComponentType, TransactionType>;
};
