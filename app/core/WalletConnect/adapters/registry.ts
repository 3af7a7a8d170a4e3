import { tronAdapter } from './tron';
import type { ChainAdapter } from './types';

const adapters = new Map<string, ChainAdapter>();

/** Takes the place of an earlier one for the same kind of chain. */
export function registerAdapter(adapter: ChainAdapter): void {
  adapters.set(adapter.namespace, adapter);
}

export const getAdapter = (namespace: string): ChainAdapter | undefined => adapters.get(namespace);
export const getAllAdapters = (): ChainAdapter[] => [...adapters.values()];
export const getAllRegisteredNamespaces = (): string[] => [...adapters.keys()];

registerAdapter(tronAdapter);
