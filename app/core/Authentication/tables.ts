import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    reset: ResetTables;
  }
}

export type ResetTables = {
  /**
   * What erasing the wallet does, one after the other, with or without screens and whether it is locked or not. A step
   * that fails is reported and the next one runs; one that asks a service sets itself a time limit. A controller's
   * state needs no line here: the Engine's `resetState` has its own list.
   */
  steps: Table<() => unknown>;
  /** Each drops what an outside provider has handed out: at a reset, and again when a wallet is created or restored. */
  providerTokens: Table<() => unknown>;
};
