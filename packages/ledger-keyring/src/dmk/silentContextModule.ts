import type { ClearSignContext, ContextModule } from '@ledgerhq/context-module';

const nothing = () => ({ type: 'error' as const, error: new Error('Nothing is looked up') });

/** The signer's own one tells the maker's servers which addresses and contracts somebody signs for. */
export const silentContextModule: ContextModule = {
  getContexts: async () => [],
  getFieldContext: async () => nothing() as ClearSignContext,
  getTypedDataFilters: async () => nothing(),
  report: async () => {},
};
