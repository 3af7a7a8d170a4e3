import type { ApiPlatformClient } from '@nembra/api-platform-client';
import type { MultichainNetworkControllerState } from './types';

export type NetworkActivity = MultichainNetworkControllerState['networksWithTransactionActivity'];

// Limits the length of a request's URL.
const ADDRESSES_IN_ONE = 40;

/** Requests from the accounts service where accounts have been active. */
export class MultichainNetworkService {
  readonly #apiClient: Pick<ApiPlatformClient, 'accounts'>;

  constructor({ apiClient }: { apiClient: Pick<ApiPlatformClient, 'accounts'> }) {
    this.#apiClient = apiClient;
  }

  /** By lower-case address. Addresses without an answer are left out. */
  async fetchNetworkActivity(addresses: readonly string[]): Promise<NetworkActivity> {
    const activity: NetworkActivity = {};
    for (let start = 0; start < addresses.length; start += ADDRESSES_IN_ONE) {
      const asked = addresses.slice(start, start + ADDRESSES_IN_ONE).map((address) => address.toLowerCase());
      const { accounts } = await this.#apiClient.accounts.fetchV2ActiveNetworks(asked);
      for (const { address, activeChains } of accounts) {
        if (asked.includes(address.toLowerCase())) activity[address.toLowerCase()] = { activeChains };
      }
    }
    return activity;
  }
}
