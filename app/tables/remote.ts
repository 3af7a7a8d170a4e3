import { sdkConnectChannel } from '~/core/SDKConnect';
import { sdkConnectV2Channel } from '~/core/SDKConnectV2';
import { walletConnect } from '~/core/WalletConnect';
import type { Hubs } from '~/util/tables';

export const REMOTE_TABLES: Hubs['remote'] = {
  channels: {
    sdkConnect: () => sdkConnectChannel,
    walletConnect: () => walletConnect,
    sdkConnectV2: () => sdkConnectV2Channel,
  },
};
