import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    reset: ResetTables;
  }
}

export type ResetTables = {
  /**
   * What erasing the wallet does, one after the other, with or without screens and whether it is locked or not. A step
   * that fails, or takes over five seconds, is reported and the next one runs. It stands below `vault` unless it has
   * to come first. A named fast storage needs no line, and a controller has its own in the Engine's `resetState.ts`.
   */
  steps: Table<() => unknown>;
  /** Each drops what an outside provider has handed out: at a reset, and again when a wallet is created or restored. */
  providerTokens: Table<() => unknown>;
};
