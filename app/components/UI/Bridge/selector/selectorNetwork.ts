import { useSyncExternalStore } from 'react';

const listeners = new Set<() => void>();
let chosen: string | undefined;

/**
 * The CAIP-2 id of the network whose tokens are listed. Stored here, because the selector and the network list are
 * separate screens.
 */
export const selectorNetwork = {
  get: () => chosen,
  set(chainId: string | undefined): void {
    chosen = chainId;
    for (const listener of [...listeners]) listener();
  },
};

export const useSelectorNetwork = (): string | undefined =>
  useSyncExternalStore((listener) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  }, selectorNetwork.get);
