import { CONNECTIVITY_STATUSES, type ConnectivityAdapter, type ConnectivityStatus } from './types';

/** For platforms that cannot detect the connection. */
export class AlwaysOnlineAdapter implements ConnectivityAdapter {
  async getStatus(): Promise<ConnectivityStatus> {
    return CONNECTIVITY_STATUSES.Online;
  }

  onConnectivityChange(): void {}

  destroy(): void {}
}
