import type { Table } from '~/util/tables';

declare module '~/util/tables' {
  interface Hubs {
    reset: ResetTables;
  }
}

export type ResetTables = {
  /**
   * The steps that erase the wallet, one after the other, with or without screens and whether it is locked or not. A
   * step that fails or takes over five seconds is reported, and the next one runs. Add new steps below `vault` unless
   * they have to come first. A named fast storage needs no entry, and controllers have theirs in the Engine's
   * `resetState.ts`.
   */
  steps: Table<() => unknown>;
  /**
   * Each entry deletes the tokens that one outside provider has issued: at a reset, and when a wallet is created or
   * restored.
   */
  providerTokens: Table<() => unknown>;
};
