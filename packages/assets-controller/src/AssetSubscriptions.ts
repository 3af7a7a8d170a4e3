/*
 * Divides the enabled chains among the data sources and keeps one running subscription per key.
 * subscribeAssets first works out the full set of subscriptions it wants, ends those in the table
 * that are not in that set, and then starts or updates the rest. What a source delivers goes to
 * handleAssetsUpdate together with the name of the source. The table records what is running, so
 * subscribing and unsubscribing both go through it.
 */
import {
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  type InternalAccount,
  isCaipAssetType,
} from '@nembra/primitives';
import { distinct } from './collections';
import { log } from './log';
import { type AssetRequestOptions, buildDataRequest, getEnabledChainsForAccount } from './requests';
import type { AbstractDataSource } from './sources/AbstractDataSource';
import type { DataSources } from './sources/createDataSources';
import { type EmitTrace, SUBSCRIPTION_FAILURE_TRACE } from './traces';
import type { AssetsControllerState, DataRequest, DataResponse } from './types';

export type AssetSubscriptionsOptions = {
  sources: DataSources;
  balancePollingInterval: number;
  getState(): AssetsControllerState;
  handleAssetsUpdate(response: DataResponse, sourceName: string, request?: DataRequest): Promise<void>;
  trace?: EmitTrace;
};

type Subscription = {
  source: AbstractDataSource;
  accounts: InternalAccount[];
  chainIds: CaipChainId[];
  options: AssetRequestOptions;
};

/**
 * The key is also the subscription id given to the source, so it must stay the same between calls
 * for an update to reach the running subscription. A source can hold a second subscription under a
 * longer key, as the node source does with ":custom".
 */
const keyOf = (source: AbstractDataSource) => `ds:${source.getName()}`;

/** Decides which source polls which chain, and holds the subscriptions by key. */
export class AssetSubscriptions {
  readonly #options: AssetSubscriptionsOptions;
  readonly #table = new Map<string, AbstractDataSource>();

  constructor(options: AssetSubscriptionsOptions) {
    this.#options = options;
  }

  get size(): number {
    return this.#table.size;
  }

  get hasPriceSubscription(): boolean {
    return this.#table.has(keyOf(this.#options.sources.prices));
  }

  /** Updates the running subscriptions and ends superfluous ones. Returns the chains that no source serves. */
  subscribeAssets(accounts: InternalAccount[], enabledChains: CaipChainId[]): CaipChainId[] {
    const { sources, balancePollingInterval, getState } = this.#options;
    const options: AssetRequestOptions = {
      assetTypes: ['fungible'],
      dataTypes: ['balance'],
      updateInterval: balancePollingInterval,
    };
    // The result is cut down to enabledChains once more, so that no chain outside that list is
    // polled, whatever the helper returns.
    const chainsOf = (account: InternalAccount) =>
      getEnabledChainsForAccount(account, enabledChains).filter((chainId) => enabledChains.includes(chainId));
    const heldChains = distinct(accounts.flatMap(chainsOf));
    const wanted = new Map<string, Subscription>();
    // An entry without accounts or chains is not wanted, so a running subscription that has become
    // empty is ended below instead of being updated with nothing.
    const want = (key: string, subscription: Subscription) => {
      if (subscription.accounts.length > 0 && subscription.chainIds.length > 0) wanted.set(key, subscription);
    };

    // Sources claim chains in list order, and a chain goes to the first one that serves it. With
    // chains A, B and C, a first source serving A and B takes both, and a second serving B and C
    // is left with C. What remains after the last source is returned as unserved.
    let unassigned = heldChains;
    for (const source of sources.listBalanceSources()) {
      const chainIds = unassigned.filter((chainId) => source.getActiveChainsSync().includes(chainId));
      unassigned = unassigned.filter((chainId) => !chainIds.includes(chainId));
      const holders = accounts.filter((account) => chainsOf(account).some((chainId) => chainIds.includes(chainId)));
      want(keyOf(source), { source, accounts: holders, chainIds, options });
    }

    const { rpc, staked } = sources;
    // Has to come after the loop, because chains already assigned to the node source are excluded:
    // its ordinary subscription reads them.
    const supplement = pickRpcCustomAssetsSupplement({
      accountIds: accounts.map(({ id }) => id),
      customAssetsByAccount: getState().customAssets,
      rpcAssignedChains: wanted.get(keyOf(rpc))?.chainIds ?? [],
      rpcAvailableChains: rpc.getActiveChainsSync(),
      enabledChains: heldChains,
    });
    want(`${keyOf(rpc)}:custom`, {
      source: rpc,
      accounts: accounts.filter(({ id }) => supplement.accountIds.has(id)),
      chainIds: supplement.chains,
      options: { ...options, customAssetsOnly: true },
    });

    // Staking doesn't use up a chain, so the same chain can have a balance subscription and a
    // staking one.
    const stakingChains = enabledChains.filter((chainId) => staked.getActiveChainsSync().includes(chainId));
    want(keyOf(staked), { source: staked, accounts, chainIds: stakingChains, options });
    // When external services are switched off, the price key is missing from the wanted set, and
    // the loop below ends a running price subscription.
    if (sources.allowExternalServices())
      want(keyOf(sources.prices), this.#toPriceSubscription(accounts, enabledChains));

    for (const key of [...this.#table.keys()]) if (!wanted.has(key)) this.#unsubscribe(key);
    for (const [key, subscription] of wanted) this.#subscribeDataSource(key, subscription);
    return unassigned;
  }

  /**
   * Shares its key with the price part of subscribeAssets, so each of the two replaces the
   * accounts and chains set by the other.
   */
  subscribeAssetsPrice(accounts: InternalAccount[], chainIds: CaipChainId[]): void {
    const { allowExternalServices, prices } = this.#options.sources;
    if (allowExternalServices())
      this.#subscribeDataSource(keyOf(prices), this.#toPriceSubscription(accounts, chainIds));
  }

  unsubscribeAssetsPrice(): void {
    this.#unsubscribe(keyOf(this.#options.sources.prices));
  }

  unsubscribeAll(): void {
    for (const key of [...this.#table.keys()]) this.#unsubscribe(key);
  }

  #toPriceSubscription(accounts: InternalAccount[], chainIds: CaipChainId[]): Subscription {
    return { source: this.#options.sources.prices, accounts, chainIds, options: { dataTypes: ['price'] } };
  }

  #subscribeDataSource(subscriptionKey: string, { source, accounts, chainIds, options }: Subscription): void {
    // These functions are called detached from the options object, so they must not rely on
    // "this".
    const { handleAssetsUpdate, trace } = this.#options;
    const sourceId = source.getName();
    // Has to be read before the key is set below, or a new subscription would look like an update.
    const isUpdate = this.#table.has(subscriptionKey);
    log('Subscribe to data source', {
      sourceId,
      subscriptionKey,
      isUpdate,
      accountCount: accounts.length,
      chainCount: chainIds.length,
      customAssetsOnly: options.customAssetsOnly === true,
    });
    this.#table.set(subscriptionKey, source);
    source
      .subscribe({
        request: buildDataRequest({ accounts, chainIds, enabledChains: chainIds, ...options }),
        subscriptionId: subscriptionKey,
        isUpdate,
        onAssetsUpdate: (response, request) => handleAssetsUpdate(response, sourceId, request),
      })
      .catch((error) =>
        trace?.({ name: SUBSCRIPTION_FAILURE_TRACE, data: { source: sourceId, error_message: String(error) } }),
      );
  }

  #unsubscribe(key: string): void {
    // An unknown key is ignored. The source's answer isn't awaited and the key leaves the table at
    // once, so a subscription that follows counts as new.
    void this.#table.get(key)?.unsubscribe(key);
    this.#table.delete(key);
  }
}

/**
 * Selects manually added tokens to be read from the node, on chains that the accounts service serves: it doesn't know
 * all of them.
 */
export function pickRpcCustomAssetsSupplement({
  accountIds,
  customAssetsByAccount,
  rpcAssignedChains,
  rpcAvailableChains,
  enabledChains,
}: Record<'rpcAssignedChains' | 'rpcAvailableChains' | 'enabledChains', readonly CaipChainId[]> & {
  accountIds: readonly string[];
  customAssetsByAccount: Record<string, CaipAssetType[]>;
}): { chains: CaipChainId[]; accountIds: Set<string> } {
  // Accounts with a missing or empty list drop out. The ids returned are those of holders of
  // custom assets on whatever chain, including chains that are filtered out below.
  const holderIds = accountIds.filter((accountId) => customAssetsByAccount[accountId]?.length);
  const assetIds = holderIds.flatMap((accountId) => customAssetsByAccount[accountId] ?? []).filter(isCaipAssetType);
  // A chain stays if the node source can reach it, it is enabled and it isn't assigned already.
  // With tokens on chains 1, 10 and 137, all enabled, where 1 is assigned and 10 is not available,
  // only 137 remains.
  const chains = distinct(assetIds.map(getChainIdOfAsset)).filter(
    (chainId) =>
      !rpcAssignedChains.includes(chainId) && rpcAvailableChains.includes(chainId) && enabledChains.includes(chainId),
  );
  return { chains, accountIds: new Set(holderIds) };
}
