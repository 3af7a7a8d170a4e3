import { tronAdapter } from './tron';
import type { ChainAdapter } from './types';

const adapters = new Map<string, ChainAdapter>();

/** Replaces an earlier adapter for the same kind of chain. */
export function registerAdapter(adapter: ChainAdapter): void {
  adapters.set(adapter.namespace, adapter);
}

export const getAdapter = (namespace: string): ChainAdapter | undefined => adapters.get(namespace);
export const getAllAdapters = (): ChainAdapter[] => [...adapters.values()];
export const getAllRegisteredNamespaces = (): string[] => [...adapters.keys()];

registerAdapter(tronAdapter);
