import type { ApiPlatformClient } from '@nembra/api-platform-client';
import {
  type CaipChainId,
  getChainIdOfAsset,
  isStakingContractAssetId,
  keysOf,
  safeNormalizeAssetId,
  toBatches,
} from '@nembra/primitives';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { isNativeAsset } from '../NativeAssets';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import type { AssetsControllerState, DataRequest, DataResponse } from '../types';
import { AbstractDataSource, describeFailure, type OnActiveChainsUpdated } from './AbstractDataSource';
import { getAccountsApiVersion, getMigrationStages, shouldSupportChain } from './accountsApiFlags';

export type AccountsApiDataSourceOptions = {
  messenger: AssetsControllerMessenger;
  apiClient: ApiPlatformClient;
  getAssetsState(): AssetsControllerState;
  tokenDetectionEnabled(): boolean;
  onActiveChainsUpdated: OnActiveChainsUpdated;
};

type Holder = { accountId: string; chainId: CaipChainId; caipAccountId: string };

// Keeps the request's URL short enough for every server.
const HOLDERS_IN_ONE = 40;

/** Reads the balances of many accounts and chains with one request to the accounts service. */
export class AccountsApiDataSource extends AbstractDataSource {
  readonly #options: AccountsApiDataSourceOptions;
  /** The chains that the service supports, once it has answered. */
  #supportedChains: CaipChainId[] | undefined;

  constructor(options: AccountsApiDataSourceOptions) {
    super({
      name: 'AccountsApiDataSource',
      onActiveChainsUpdated: options.onActiveChainsUpdated,
    });
    this.#options = options;
    options.messenger.subscribe(
      'RemoteFeatureFlagController:stateChange',
      // Feature flags arrive while the wallet starts, so a change of them sends no request.
      (_stages: string) => this.#selectChains(),
      ({ remoteFeatureFlags }) => getMigrationStages(remoteFeatureFlags).join(','),
    );
  }

  /** Never throws; after a failure the list of chains stays unchanged. */
  async refreshActiveChains(): Promise<void> {
    try {
      const { fullSupport } = await this.#options.apiClient.accounts.fetchV2SupportedNetworks();
      this.#supportedChains = fullSupport.map((chainId) => `eip155:${chainId}` as const);
      this.#selectChains();
    } catch (error) {
      log('Failed to refresh active chains', error);
    }
  }

  get #flags() {
    return this.#options.messenger.call('RemoteFeatureFlagController:getState').remoteFeatureFlags;
  }

  #selectChains(): void {
    const flags = this.#flags;
    if (this.#supportedChains)
      this.updateActiveChains(this.#supportedChains.filter((chainId) => shouldSupportChain(chainId, flags)));
  }

  async fetch(request: DataRequest): Promise<DataResponse> {
    const errors: Record<string, string> = {};
    const holders = request.chainIds.flatMap((chainId) => {
      if (this.getActiveChainsSync().includes(chainId)) {
        return getAccountsOnChain(request, chainId).map(({ id, address }) => ({
          accountId: id,
          chainId,
          caipAccountId: `${chainId}:${address.toLowerCase()}`,
        }));
      }
      errors[chainId] = 'Chain not supported by Accounts API';
      return [];
    });
    const response: DataResponse = { errors, updateMode: 'merge' };
    for (const batch of toBatches(holders, HOLDERS_IN_ONE)) {
      mergeDataResponses(response, await this.#fetchBatch(batch, request.forceUpdate));
    }
    return response;
  }

  async #fetchBatch(holders: Holder[], forceUpdate: boolean | undefined): Promise<DataResponse> {
    const { apiClient, getAssetsState, tokenDetectionEnabled } = this.#options;
    try {
      const accountIds = holders.map(({ caipAccountId }) => caipAccountId);
      const options = forceUpdate ? { staleTime: 0, gcTime: 0 } : undefined;
      const { balances, unprocessedNetworks } = await (getAccountsApiVersion(this.#flags) === 6
        ? apiClient.accounts.fetchV6MultiAccountBalances(accountIds, options)
        : apiClient.accounts.fetchV5MultiAccountBalances(accountIds, options));
      // Without its coin an account cannot pay fees, so the chain's node is asked instead.
      const unreadCoins = balances.flatMap((entry) =>
        entry && entry.balance === undefined && isNativeAsset(entry.assetId) ? getChainIdOfAsset(entry.assetId) : [],
      );
      const unprocessed = [...unprocessedNetworks, ...unreadCoins];
      const answered = holders.filter(({ chainId }) => !unprocessed.includes(chainId));
      const response = { assetsBalance: {}, completeChains: {}, unreadBalances: {} } as Required<DataResponse>;
      for (const { accountId, chainId } of answered) {
        response.assetsBalance[accountId] ??= {};
        response.unreadBalances[accountId] ??= [];
        response.completeChains[accountId] = [...(response.completeChains[accountId] ?? []), chainId];
      }
      const holdersById = new Map(answered.map((holder) => [holder.caipAccountId, holder]));
      const stored = getAssetsState().assetsBalance;
      for (const entry of balances.filter((entry) => entry !== undefined)) {
        const assetId = safeNormalizeAssetId(entry.assetId);
        // The asset names the chain. The account's id may stand for the address on all EVM chains.
        const address = entry.accountId.split(':')[2]?.toLowerCase();
        const holder = holdersById.get(`${getChainIdOfAsset(assetId)}:${address}`);
        if (!holder || !isFungible(assetId)) continue;
        if (!tokenDetectionEnabled() && !stored[holder.accountId]?.[assetId] && !isNativeAsset(assetId)) continue;
        if (entry.balance !== undefined) response.assetsBalance[holder.accountId]![assetId] = { amount: entry.balance };
        else response.unreadBalances[holder.accountId]!.push(assetId);
      }
      // An entry without an asset id may belong to any asset that seems to be missing, so none of them is removed.
      for (const { accountId, chainId } of balances.includes(undefined) ? answered : []) {
        const held = keysOf(stored[accountId]).filter((assetId) => getChainIdOfAsset(assetId) === chainId);
        response.unreadBalances[accountId]!.push(...held);
      }
      return {
        ...response,
        errors: toErrors(
          holders.filter((holder) => !answered.includes(holder)),
          'Unprocessed by Accounts API',
        ),
      };
    } catch (error) {
      log('Fetch FAILED', { error, chains: holders.map(({ chainId }) => chainId) });
      return { errors: toErrors(holders, describeFailure(error)) };
    }
  }
}

function isFungible(assetId: string): boolean {
  return /\/(slip44:\d+|erc20:0x[\da-f]{40})$/.test(assetId) && !isStakingContractAssetId(assetId);
}

function toErrors(holders: Holder[], message: string): Record<string, string> {
  return Object.fromEntries(holders.map(({ chainId }) => [chainId, message]));
}
