import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Reachability } from './types';

export type { Reachability } from './types';

// Otherwise the library may send requests to a third-party server to check the connection.
NetInfo.configure({ reachabilityShouldRun: () => false });

export const reachability: Reachability = {
  isOnline: async () => toOnline(await NetInfo.fetch()),
  subscribe(listener) {
    let last: boolean | undefined;
    return NetInfo.addEventListener((state) => {
      const isOnline = toOnline(state);
      if (isOnline === last) return;
      last = isOnline;
      listener(isOnline);
    });
  },
};

// Use `isConnected` only: the system's internet test fails in some networks that work.
function toOnline({ isConnected }: NetInfoState): boolean {
  return isConnected ?? true;
}
