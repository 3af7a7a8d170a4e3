import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Reachability } from './types';

export type { Reachability } from './types';

// Otherwise it may ask a server of its own choice whether the internet is there.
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

// Connected is enough: the system's own test of the internet fails in networks where everything else works.
function toOnline({ isConnected }: NetInfoState): boolean {
  return isConnected ?? true;
}
