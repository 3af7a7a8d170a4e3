import {
  CONNECTIVITY_STATUSES,
  type ConnectivityAdapter,
  type ConnectivityStatus,
} from '@nembra/connectivity-controller';
import { reachability } from '~/platform/reachability';

/** Reads from the phone whether it has a network. */
export class NetInfoConnectivityAdapter implements ConnectivityAdapter {
  readonly #endings: (() => void)[] = [];

  async getStatus(): Promise<ConnectivityStatus> {
    return toStatus(await reachability.isOnline());
  }

  onConnectivityChange(callback: (status: ConnectivityStatus) => void): void {
    this.#endings.push(reachability.subscribe((isOnline) => callback(toStatus(isOnline))));
  }

  destroy(): void {
    for (const end of this.#endings.splice(0)) end();
  }
}

function toStatus(isOnline: boolean): ConnectivityStatus {
  return isOnline ? CONNECTIVITY_STATUSES.Online : CONNECTIVITY_STATUSES.Offline;
}
