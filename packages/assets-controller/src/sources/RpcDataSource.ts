/*
 * Answers a request for accounts and chains with balances read through a `NodeReader`, handling
 * the chains in parallel and merging their responses. Network state decides which chains are
 * active, and an inactive chain gets an error entry instead of a read. For an active chain,
 * account and asset pairs are listed first, then read together with missing metadata, and the
 * response passes through detection before it is returned. The detection timer and confirmed
 * transactions both go through `poll`, which hands the base class one chain per call.
 */
import { Poller } from '@nembra/controller-host';
import {
  type CaipAssetType,
  type CaipChainId,
  entriesOf,
  getChainIdOfAsset,
  type Hex,
  type InternalAccount,
  isStakingContractAssetId,
  isValidDecimals,
  keysOf,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { distinct } from '../collections';
import type { DefaultTrackedAssets } from '../DefaultTrackedAssets';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { isNativeAsset, type NativeAssets } from '../NativeAssets';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import { readBalances } from '../rpc/multicall';
import type { NodeReader } from '../rpc/NodeReader';
import type { DataRequest, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import { AbstractDataSource, describeFailure, type OnActiveChainsUpdated } from './AbstractDataSource';
import type { ChainStatus } from './ChainNodes';
import type { CustomAssetGraduationMiddleware } from './CustomAssetGraduationMiddleware';
import { DetectionMiddleware, type DetectionOptions } from './DetectionMiddleware';
import { type Holding, toAssetIdsByAccount, toBalances, toQuestion } from './holdings';
import { runMiddlewares } from './middleware';
import { getTokenAddress } from './TokenDirectory';

/**
 * `nodes`, `directory`, `getAssetsState` and `tokenDetectionEnabled`, which the class also uses,
 * come from `DetectionOptions`. The same object is passed on to `DetectionMiddleware`.
 */
export type RpcDataSourceOptions = DetectionOptions & {
  messenger: AssetsControllerMessenger;
  nativeAssets: NativeAssets;
  defaults: DefaultTrackedAssets;
  graduation: CustomAssetGraduationMiddleware;
  onActiveChainsUpdated: OnActiveChainsUpdated;
};

/**
 * Applies to each chain on its own, and covers opening the node as well as reading from it.
 */
const CHAIN_TIMEOUT_MS = 15_000;

/** Reads EVM balances from the chains' nodes: known assets in every poll, and from time to time all listed tokens. */
export class RpcDataSource extends AbstractDataSource {
  readonly #options: RpcDataSourceOptions;
  readonly #detection: DetectionMiddleware;
  /**
   * Runs every three minutes unless `setDetectionPollingInterval` changes it, apart from the
   * poller for known balances.
   */
  readonly #detectionPoller = new Poller(180_000);

  constructor(options: RpcDataSourceOptions) {
    super({ name: 'RpcDataSource', onActiveChainsUpdated: options.onActiveChainsUpdated });
    this.#options = options;
    this.#detection = new DetectionMiddleware(options);
    options.messenger.subscribe('NetworkController:stateChange', () => {
      log('NetworkController state changed');
      this.refreshActiveChainsFromNetworkState();
    });
    // The event does not wait for the read, so a rejection has to be caught here or it would go
    // unhandled.
    options.messenger.subscribe('TransactionController:transactionConfirmed', ({ chainId }) =>
      this.#onConfirmed(chainId).catch((error) =>
        log('Failed to refresh balance after transaction confirmed', { error }),
      ),
    );
  }

  /** Reports its first chains at once, so the listeners must exist by now. */
  initialize(): void {
    log('Initializing from NetworkController');
    // A failure here is only logged, so startup continues. The next network state change computes
    // the chains again.
    try {
      this.refreshActiveChainsFromNetworkState();
    } catch (error) {
      log('Failed to initialize from NetworkController', error);
    }
  }

  refreshActiveChainsFromNetworkState(): void {
    const { messenger, nodes } = this.#options;
    this.updateActiveChains(nodes.follow(messenger.call('NetworkController:getState')));
  }

  getChainStatuses(): Record<CaipChainId, ChainStatus> {
    // A copy, so that adding or removing keys does not alter the record in `nodes`. The status
    // objects themselves are shared.
    return { ...this.#options.nodes.statuses };
  }

  getChainStatus(chainId: CaipChainId): ChainStatus | undefined {
    return this.#options.nodes.statuses[chainId];
  }

  // The app calls none of these four. Each new subscription brings the `balancePollingInterval` of `AssetsController`.

  getBalancePollingInterval(): number {
    return this.poller.intervalMs;
  }

  setBalancePollingInterval(interval: number): void {
    log('Setting balance polling interval', { interval });
    this.poller.intervalMs = interval;
  }

  getDetectionPollingInterval(): number {
    return this.#detectionPoller.intervalMs;
  }

  setDetectionPollingInterval(interval: number): void {
    log('Setting detection polling interval', { interval });
    this.#detectionPoller.intervalMs = interval;
  }

  async fetch(request: DataRequest): Promise<DataResponse> {
    // `#fetchChain` turns a failed read into a response with `errors`, so one failing node does
    // not reject the whole `Promise.all`.
    const responses = await Promise.all(request.chainIds.map((chainId) => this.#fetchChain(request, chainId)));
    return mergeDataResponses({ updateMode: 'merge' }, ...responses);
  }

  protected override startPolling(subscriptionId: string): () => void {
    const stopReading = super.startPolling(subscriptionId);
    // A subscription for custom tokens only gets no detection timer, so stopping the base polling
    // is enough.
    if (this.activeSubscriptions.get(subscriptionId)?.request.customAssetsOnly) return stopReading;
    const token = this.#detectionPoller.startPolling(async () => {
      // Asked at every tick, so switching the setting takes effect without a new subscription.
      if (this.#options.tokenDetectionEnabled())
        await this.poll(subscriptionId, { withDetection: true }, 'Failed to update detected assets');
    });
    // Both timers must end with the subscription. The token stops only this subscription's
    // detection.
    return () => {
      stopReading();
      this.#detectionPoller.stopPollingByPollingToken(token);
    };
  }

  // Each chain is delivered separately, so that a dead node does not delay the others.
  protected override async poll(
    subscriptionId: string,
    changes: Partial<DataRequest> = {},
    failure?: string,
  ): Promise<void> {
    // Chains named in `changes` win over those of the subscription. If the subscription is gone
    // and none are named, the list is empty and nothing is polled.
    const chainIds = changes.chainIds ?? this.activeSubscriptions.get(subscriptionId)?.request.chainIds ?? [];
    await Promise.all(
      chainIds.map((chainId) => super.poll(subscriptionId, { ...changes, chainIds: [chainId] }, failure)),
    );
  }

  async #onConfirmed(hexChainId: Hex | undefined): Promise<void> {
    if (!hexChainId) return;
    const chainId = toEvmCaipChainId(hexChainId);
    // Copied into an array, so subscriptions that come or go during the awaits below do not
    // disturb the loop.
    const covering = [...this.activeSubscriptions].filter(([, { request }]) => request.chainIds.includes(chainId));
    if (covering.length === 0) {
      log('No RpcDataSource subscription covers chain after transaction', { chainsToFetch: [chainId] });
    }
    for (const [subscriptionId] of covering) {
      await this.poll(subscriptionId, { chainIds: [chainId] }, 'Failed to fetch balance after transaction');
    }
  }

  async #fetchChain(request: DataRequest, chainId: CaipChainId): Promise<DataResponse> {
    const accounts = getAccountsOnChain(request, chainId);
    const holdings = accounts.flatMap((account) =>
      this.#listAssets(account, chainId, request).map((assetId) => ({ account, assetId })),
    );
    // When the node reads only the user's custom tokens, its failure does not concern the chain's other balances.
    const fail = (message: string): DataResponse => ({
      errors: { [chainId]: message },
      ...(request.customAssetsOnly && { unreadBalances: toAssetIdsByAccount(holdings) }),
    });
    if (!this.getActiveChainsSync().includes(chainId)) return fail('Chain not served by any node');
    // Without `customAssetsOnly` each account brings at least the native coin, so this means that
    // no account is on the chain. With it, there may simply be no custom token left to read.
    if (holdings.length === 0) return {};
    try {
      // Not awaited here, so that the time spent opening the node counts towards the timeout
      // below.
      const opening = this.#options.nodes.open(chainId, { atNewestBlock: request.forceUpdate });
      const response = await fetchWithTimeout(
        opening.then((node) => this.#readKnown(node, holdings)),
        CHAIN_TIMEOUT_MS,
      );
      // The result is ignored, so detection can add to the answer only by changing this `response`
      // object. It runs after the known balances are in and outside their timeout.
      await runMiddlewares([this.#detection.assetsMiddleware], {
        request: { ...request, chainIds: [chainId] },
        response,
      });
      return response;
    } catch (error) {
      log('Failed to read balances', { chainId, error });
      return fail(describeFailure(error));
    }
  }

  #listAssets({ id }: InternalAccount, chainId: CaipChainId, { customAssetsOnly }: DataRequest): CaipAssetType[] {
    const { defaults, graduation, getAssetsState } = this.#options;
    const { assetsBalance, customAssets } = getAssetsState();
    const added = customAssets[id] ?? [];
    // A custom token that has graduated is left out of the custom-only read. The full read takes
    // added, already stored and default assets, which may overlap, hence `distinct` below.
    const wanted = customAssetsOnly
      ? added.filter((assetId) => !graduation.hasGraduated(id, assetId))
      : [...added, ...keysOf(assetsBalance[id]), ...defaults.listOnChain(chainId)];
    // The token balance of a staking contract is a number of shares, not coins.
    const tokenIds = distinct(wanted).filter(
      (assetId) =>
        getChainIdOfAsset(assetId) === chainId && getTokenAddress(assetId) && !isStakingContractAssetId(assetId),
    );
    // `getTokenAddress` is undefined for native coins, so the filter has dropped any stored one
    // and it is listed exactly once. From a stored native coin, token A twice and token B of
    // another chain, the result is the native coin and A.
    return customAssetsOnly ? tokenIds : [this.#options.nativeAssets.getNativeAssetId(chainId)!, ...tokenIds];
  }

  async #readKnown(node: NodeReader, holdings: Holding[]): Promise<DataResponse> {
    const stored = this.#options.getAssetsState().assetsInfo;
    // Only assets without valid stored decimals are looked up. Several accounts can hold the same
    // one, so the ids are made distinct before the request.
    const undescribed = holdings.map(({ assetId }) => assetId).filter((id) => !isValidDecimals(stored[id]?.decimals));
    const [amounts, assetsInfo] = await Promise.all([
      readBalances(node, holdings.map(toQuestion)),
      this.#options.directory.describe(distinct(undescribed)),
    ]);
    // `amounts` follows the order of `holdings`. With a native coin and a token, amounts of 5 and
    // undefined leave just the token unread, while undefined and 7 fail the whole chain.
    // Custom-only reads contain no native coin and never fail here.
    if (holdings.some(({ assetId }, index) => isNativeAsset(assetId) && amounts[index] === undefined)) {
      throw new Error('The node gave no balance');
    }
    // Newly loaded metadata take precedence over the stored ones.
    const assetsBalance = toBalances(holdings, amounts, (id) => assetsInfo[id] ?? stored[id]);
    for (const [accountId, balances] of entriesOf(assetsBalance)) {
      log('Balance update response', { accountId, newBalanceCount: keysOf(balances).length });
    }
    // Whatever got no balance entry is named as unread, so that a missing answer can be told apart
    // from a balance.
    const unread = holdings.filter(({ account, assetId }) => !assetsBalance?.[account.id]?.[assetId]);
    return { assetsInfo, assetsBalance, unreadBalances: toAssetIdsByAccount(unread) };
  }
}
