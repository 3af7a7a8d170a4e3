import { walletConnect } from '~/core/WalletConnect';
import type { Hubs } from '~/util/tables';

export const REMOTE_TABLES: Hubs['remote'] = {
  channels: {
    walletConnect: () => walletConnect,
  },
};
