import type { ClearSignContext, ContextModule } from '@ledgerhq/context-module';

const nothing = () => ({ type: 'error' as const, error: new Error('Nothing is looked up') });

/** Replaces the signer's own module, which sends the addresses and contracts of each signature to Ledger's servers. */
export const silentContextModule: ContextModule = {
  getContexts: async () => [],
  getFieldContext: async () => nothing() as ClearSignContext,
  getTypedDataFilters: async () => nothing(),
  report: async () => {},
};
