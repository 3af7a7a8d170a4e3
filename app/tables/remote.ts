import { sdkConnectV2Channel } from '~/core/SDKConnectV2';
import type { Hubs } from '~/util/tables';

export const REMOTE_TABLES: Hubs['remote'] = {
  channels: {
    sdkConnectV2: () => sdkConnectV2Channel,
  },
};
