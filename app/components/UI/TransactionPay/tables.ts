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
  /**
   * Hooks, all called while the pay-with sheet is open. Their sections are shown in this order; null leaves one out.
   */
  sections: Table<() => PayWithSectionConfig | null>;
  /** Hooks. Each returns a function that is called with the chosen token, in place of the pay controller. */
  tokenHandlers: Table<() => (token: PayToken) => void, TransactionType>;
  /** Hooks. Each returns whether a token can pay for this transaction type. Without an entry, all can. */
  payable: Table<() => (token: PayToken) => boolean, TransactionType>;
  /** A custom row for the paying account. */
  accountRows: Table<ComponentType, TransactionType>;
};
