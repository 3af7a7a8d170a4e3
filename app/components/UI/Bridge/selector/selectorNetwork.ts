import { useSyncExternalStore } from 'react';

const listeners = new Set<() => void>();
let chosen: string | undefined;

/** The network whose tokens the selector lists, by its CAIP-2 id. The selector and the list of networks are two screens. */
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
