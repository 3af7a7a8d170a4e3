import { CONNECTIVITY_STATUSES, type ConnectivityAdapter, type ConnectivityStatus } from './types';

/** For places without a phone. */
export class AlwaysOnlineAdapter implements ConnectivityAdapter {
  async getStatus(): Promise<ConnectivityStatus> {
    return CONNECTIVITY_STATUSES.Online;
  }

  onConnectivityChange(): void {}

  destroy(): void {}
}
