import { isValidDecimals } from '@nembra/api-platform-client';
import {
  type CaipAssetType,
  type CaipChainId,
  fromTokenMinimalUnit,
  getChainIdOfAsset,
  type Hex,
  type InternalAccount,
  isStakingContractAssetId,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { distinct, entriesOf, keysOf } from '../collections';
import { DEFAULT_TRACKED_ASSETS_BY_CHAIN } from '../defaultTrackedAssets';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { isNativeAsset, type NativeAssets } from '../NativeAssets';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import { readBalances } from '../rpc/multicall';
import type { NodeReader } from '../rpc/NodeReader';
import type { AssetInfo, AssetsControllerState, DataRequest, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import { AbstractDataSource, describeFailure, type OnActiveChainsUpdated } from './AbstractDataSource';
import type { ChainNodes, ChainStatus } from './ChainNodes';
import { Poller } from './Poller';
import { getTokenAddress, type TokenDirectory } from './TokenDirectory';

export type RpcDataSourceOptions = {
  messenger: AssetsControllerMessenger;
  nodes: ChainNodes;
  directory: TokenDirectory;
  nativeAssets: NativeAssets;
  getAssetsState(): AssetsControllerState;
  tokenDetectionEnabled(): boolean;
  onActiveChainsUpdated: OnActiveChainsUpdated;
};

type Holding = { account: InternalAccount; assetId: CaipAssetType };

const CHAIN_TIMEOUT_MS = 15_000;
const MOST_SINGLE_DETECTION_CALLS = 100;

/** Reads EVM balances from the chains' own nodes: those of known assets, and now and then those of all listed tokens. */
export class RpcDataSource extends AbstractDataSource {
  readonly #options: RpcDataSourceOptions;
  readonly #detectionPoller = new Poller(180_000);

  constructor(options: RpcDataSourceOptions) {
    super({ name: 'RpcDataSource', pollInterval: 30_000, onActiveChainsUpdated: options.onActiveChainsUpdated });
    this.#options = options;
    options.messenger.subscribe('NetworkController:stateChange', () => {
      log('NetworkController state changed');
      this.refreshActiveChainsFromNetworkState();
    });
    options.messenger.subscribe('TransactionController:transactionConfirmed', ({ chainId }) =>
      this.#onConfirmed(chainId),
    );
  }

  refreshActiveChainsFromNetworkState(): void {
    const { messenger, nodes } = this.#options;
    this.updateActiveChains(nodes.follow(messenger.call('NetworkController:getState')));
  }

  getChainStatuses(): Record<CaipChainId, ChainStatus> {
    return { ...this.#options.nodes.statuses };
  }

  getChainStatus(chainId: CaipChainId): ChainStatus | undefined {
    return this.#options.nodes.statuses[chainId];
  }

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
    const responses = await Promise.all(request.chainIds.map((chainId) => this.#fetchChain(request, chainId)));
    return mergeDataResponses({ updateMode: 'merge' }, ...responses);
  }

  protected override startPolling(subscriptionId: string): () => void {
    const stopReading = super.startPolling(subscriptionId);
    if (this.activeSubscriptions.get(subscriptionId)?.request.customAssetsOnly) return stopReading;
    const token = this.#detectionPoller.startPolling(async () => {
      if (this.#options.tokenDetectionEnabled()) await this.poll(subscriptionId, { withDetection: true });
    });
    return () => {
      stopReading();
      this.#detectionPoller.stopPollingByPollingToken(token);
    };
  }

  // Each chain is delivered by itself, so that a dead node keeps no other waiting.
  protected override async poll(subscriptionId: string, changes: Partial<DataRequest> = {}): Promise<void> {
    const chainIds = changes.chainIds ?? this.activeSubscriptions.get(subscriptionId)?.request.chainIds ?? [];
    await Promise.all(chainIds.map((chainId) => super.poll(subscriptionId, { ...changes, chainIds: [chainId] })));
  }

  async #onConfirmed(hexChainId: Hex | undefined): Promise<void> {
    if (!hexChainId) return;
    const chainId = toEvmCaipChainId(hexChainId);
    const covering = [...this.activeSubscriptions].filter(([, { request }]) => request.chainIds.includes(chainId));
    if (covering.length === 0) {
      log('No RpcDataSource subscription covers chain after transaction', { chainsToFetch: [chainId] });
    }
    for (const [subscriptionId] of covering) await this.poll(subscriptionId, { chainIds: [chainId] });
  }

  async #fetchChain(request: DataRequest, chainId: CaipChainId): Promise<DataResponse> {
    if (!this.getActiveChainsSync().includes(chainId)) return { errors: { [chainId]: 'Chain not served by any node' } };
    const accounts = getAccountsOnChain(request, chainId);
    const holdings = accounts.flatMap((account) =>
      this.#listAssets(account, chainId, request).map((assetId) => ({ account, assetId })),
    );
    if (holdings.length === 0) return {};
    try {
      const opening = this.#options.nodes.open(chainId, { atNewestBlock: request.forceUpdate });
      const response = await fetchWithTimeout(
        opening.then((node) => this.#readKnown(node, holdings)),
        CHAIN_TIMEOUT_MS,
      );
      if (!request.withDetection || !this.#options.tokenDetectionEnabled()) return response;
      const detection = this.#detect(await opening, chainId, accounts);
      const detected = await fetchWithTimeout(detection, CHAIN_TIMEOUT_MS).catch((error) => {
        log('Failed to detect tokens', { chainId, error });
        return {};
      });
      return mergeDataResponses(response, detected);
    } catch (error) {
      log('Failed to read balances', { chainId, error });
      return { errors: { [chainId]: describeFailure(error) } };
    }
  }

  #listAssets({ id }: InternalAccount, chainId: CaipChainId, { customAssetsOnly }: DataRequest): CaipAssetType[] {
    const { assetsBalance, customAssets } = this.#options.getAssetsState();
    const others = customAssetsOnly
      ? []
      : [...keysOf(assetsBalance[id]), ...(DEFAULT_TRACKED_ASSETS_BY_CHAIN.get(chainId) ?? [])];
    // The balance in a staking contract counts shares, not coins.
    const tokenIds = distinct([...(customAssets[id] ?? []), ...others]).filter(
      (assetId) =>
        getChainIdOfAsset(assetId) === chainId && getTokenAddress(assetId) && !isStakingContractAssetId(assetId),
    );
    return customAssetsOnly ? tokenIds : [this.#options.nativeAssets.getNativeAssetId(chainId)!, ...tokenIds];
  }

  /** What cannot be read or has no decimals is left out: a garbled answer never empties a balance. */
  async #readKnown(node: NodeReader, holdings: Holding[]): Promise<DataResponse> {
    const stored = this.#options.getAssetsState().assetsInfo;
    const undescribed = holdings.map(({ assetId }) => assetId).filter((id) => !isValidDecimals(stored[id]?.decimals));
    const [amounts, assetsInfo] = await Promise.all([
      readBalances(node, holdings.map(toQuestion)),
      this.#options.directory.describe(distinct(undescribed)),
    ]);
    if (holdings.some(({ assetId }, index) => isNativeAsset(assetId) && amounts[index] === undefined)) {
      throw new Error('The node gave no balance');
    }
    return { assetsInfo, assetsBalance: toBalances(holdings, amounts, (id) => assetsInfo[id] ?? stored[id]) };
  }

  async #detect(node: NodeReader, chainId: CaipChainId, accounts: InternalAccount[]): Promise<DataResponse> {
    const listed = await this.#options.directory.list(chainId);
    const { assetsBalance, assetsInfo: stored } = this.#options.getAssetsState();
    const candidates = accounts.flatMap((account) =>
      keysOf(listed)
        .filter((assetId) => !assetsBalance[account.id]?.[assetId] && getTokenAddress(assetId))
        .filter((assetId) => !isStakingContractAssetId(assetId))
        .map((assetId) => ({ account, assetId })),
    );
    const amounts = await readBalances(node, candidates.map(toQuestion), {
      maxSingleCalls: MOST_SINGLE_DETECTION_CALLS,
    });
    const found = candidates.filter((_, index) => amounts[index]);
    if (found.length === 0) return {};
    log('Detected new tokens', { count: found.length });
    const assetsInfo = Object.fromEntries(found.map(({ assetId }) => [assetId, stored[assetId] ?? listed[assetId]!]));
    const balances = toBalances(found, amounts.filter(Boolean), (id) => assetsInfo[id]);
    const detectedAssets = Object.fromEntries(
      entriesOf(balances).map(([accountId, held]) => [accountId, keysOf(held)]),
    );
    return { assetsInfo, assetsBalance: balances, detectedAssets };
  }
}

function toQuestion({ account, assetId }: Holding) {
  return { owner: account.address as Hex, token: getTokenAddress(assetId) };
}

function toBalances(
  holdings: Holding[],
  amounts: (bigint | undefined)[],
  getInfo: (assetId: CaipAssetType) => AssetInfo | undefined,
): DataResponse['assetsBalance'] {
  const balances: DataResponse['assetsBalance'] = {};
  for (const [index, { account, assetId }] of holdings.entries()) {
    const [amount, decimals] = [amounts[index], getInfo(assetId)?.decimals];
    if (amount === undefined || !isValidDecimals(decimals)) continue;
    balances[account.id] ??= {};
    balances[account.id]![assetId] = { amount: fromTokenMinimalUnit(amount, decimals) };
  }
  return balances;
}
