import { type CaipAssetType, type CaipChainId, entriesOf, getChainIdOfAsset, keysOf } from '@nembra/primitives';
import { AssetsDataSourceError } from './AssetsDataSourceError';
import { distinct } from './collections';
import { isListedToken } from './isListedToken';
import { log } from './log';
import { PUSH_SOURCE_NAME } from './pushedBalances';
import { ReadOrder, takeReadNumber } from './ReadOrder';
import { getAccountsOnChain } from './requests';
import { listAssetIds, mergeDataResponses, normalizeResponse } from './responses';
import type { DataSources } from './sources/createDataSources';
import {
  createParallelBalanceMiddleware,
  createParallelMiddleware,
  type Middleware,
  runMiddlewares,
  toLink,
} from './sources/middleware';
import { isPriceableAsset } from './sources/PriceDataSource';
import type { AssetsControllerState, DataRequest, DataResponse } from './types';
import { waitAtMost } from './waiting';

export type AssetReaderOptions = {
  sources: DataSources;
  getState(): AssetsControllerState;
  /** `read` is the request whose balances the response holds in full, or failed to. */
  apply(response: DataResponse, read?: DataRequest): void;
};

// How long the very first balances wait for their prices, so that a wallet does not show up as worth nothing.
const FIRST_PRICES_PATIENCE_MS = 1_500;

/** Asks the sources in their order, and completes what they deliver with metadata and prices. */
export class AssetReader {
  readonly #sources: DataSources;
  readonly #getState: AssetReaderOptions['getState'];
  readonly #apply: AssetReaderOptions['apply'];
  readonly #order = new ReadOrder();
  readonly #orderOfCustomReads = new ReadOrder();

  constructor({ sources, getState, apply }: AssetReaderOptions) {
    this.#sources = sources;
    this.#getState = getState;
    this.#apply = apply;
  }

  /** Applies whatever could be read. Fails only when that is nothing. */
  async read(request: DataRequest): Promise<void> {
    if (request.dataTypes?.includes('balance')) return this.#readBalances({ ...request, readNumber: takeReadNumber() });
    if (request.dataTypes?.includes('metadata')) {
      this.#apply({ assetsInfo: await this.#describeMissing(this.#sources.prices.listHeldAssets(request)) });
    }
    if (!request.dataTypes?.includes('price')) return;
    const prices = await this.#fetchPrices(request);
    this.#apply(prices);
    const errorCount = keysOf(prices.errors).length;
    if (errorCount > 0 && keysOf(prices.assetsPrice).length === 0) {
      throw new AssetsDataSourceError({
        failedSources: [this.#sources.prices.getName()],
        errorCount,
        chainCount: errorCount,
      });
    }
  }

  /** Takes what a source delivers by itself. */
  async receive(delivered: DataResponse, sourceName: string, request?: DataRequest): Promise<void> {
    const { accountsApi, graduation, rpc, moxels, rpcFallback, prices } = this.#sources;
    const response = normalizeResponse(delivered);
    if (sourceName === prices.getName()) return this.#apply(response);
    if (sourceName === PUSH_SOURCE_NAME) {
      // A push knows no more of an asset than its symbol, so it only fills gaps.
      const { assetsInfo: pushed, ...balances } = response;
      const gaps = entriesOf(pushed).filter(([assetId]) => !this.#getState().assetsInfo[assetId]);
      return this.#complete(balances, { fallbackInfo: Object.fromEntries(gaps) });
    }
    if (request && sourceName === accountsApi.getName()) {
      await runMiddlewares([graduation.assetsMiddleware, rpcFallback.assetsMiddleware], { request, response });
      // Nobody polls the user's own tokens on a node that is known to be dead, and nobody else would mark them as old.
      const unpolled = request.chainIds.filter((chainId) => !rpc.getActiveChainsSync().includes(chainId));
      await this.#readUnlistedCustomAssets({ ...request, chainIds: unpolled }, response);
    }
    if (request?.customAssetsOnly) return this.#completeCustomRead(response, request);
    const isFullRead = [accountsApi, rpc, moxels].some((source) => source.getName() === sourceName);
    await this.#complete(response, { read: isFullRead ? request : undefined });
  }

  async #readBalances(request: DataRequest): Promise<void> {
    const sources = this.#sources.listBalanceSources();
    // A chain of another kind is served by a Moxel, which may not have started yet. That is no failure.
    const { moxels } = this.#sources;
    const isServed = (chainId: CaipChainId) =>
      chainId.startsWith('eip155:') || (sources.includes(moxels) && moxels.getActiveChainsSync().includes(chainId));
    const chainIds = request.chainIds.filter(
      (chainId) => isServed(chainId) && getAccountsOnChain(request, chainId).length > 0,
    );
    // The service answers its chains in one; every node goes by itself, so that a dead one keeps no other waiting.
    const { accountsApi } = this.#sources;
    const served = sources.includes(accountsApi) ? accountsApi.getActiveChainsSync() : [];
    const runs = [
      chainIds.filter((chainId) => served.includes(chainId)),
      ...chainIds.filter((chainId) => !served.includes(chainId)).map((chainId) => [chainId]),
    ].filter((run) => run.length > 0);
    const link = createParallelBalanceMiddleware(runs, (run) => this.#listLinks(run));
    const errorCount = (await runMiddlewares([link], { request, response: {} })).request.chainIds.length;
    if (errorCount === 0 || errorCount < chainIds.length) return;
    const failedSources = sources.map((source) => source.getName());
    throw new AssetsDataSourceError({ failedSources, errorCount, chainCount: chainIds.length });
  }

  /** The sources in their order, then what stores their answer. The chains that could not be read come out at the end. */
  #listLinks(read: DataRequest): Middleware[] {
    const { listBalanceSources, graduation } = this.#sources;
    const store = toLink(({ request: unserved, response }) => {
      for (const chainId of unserved.chainIds) {
        response.errors = { [chainId]: 'Chain not served by any source', ...response.errors };
      }
      return this.#complete(response, { read, pricesWanted: read.dataTypes?.includes('price') ? read : undefined });
    });
    return [
      ...listBalanceSources().map((source) => source.assetsMiddleware),
      graduation.assetsMiddleware,
      createParallelMiddleware([store, toLink(({ response }) => this.#readUnlistedCustomAssets(read, response))]),
    ];
  }

  async #readUnlistedCustomAssets(
    request: DataRequest,
    { completeChains, assetsBalance }: DataResponse,
  ): Promise<void> {
    const chainIds = entriesOf(completeChains).flatMap(([accountId, complete]) =>
      (this.#getState().customAssets[accountId] ?? [])
        .filter((assetId) => !assetsBalance?.[accountId]?.[assetId])
        .map(getChainIdOfAsset)
        .filter((chainId) => complete.includes(chainId) && request.chainIds.includes(chainId)),
    );
    if (chainIds.length === 0) return;
    const read = { ...request, chainIds: distinct(chainIds), customAssetsOnly: true };
    await this.#completeCustomRead(await this.#sources.rpc.fetch(read), read);
  }

  #completeCustomRead(response: DataResponse, read: DataRequest): Promise<void> {
    const [current] = this.#orderOfCustomReads.dropOvertaken(response, read);
    return this.#complete(current);
  }

  /** Applies balances with the metadata that they lack. Prices follow: for new assets, or for all when they are wanted. */
  async #complete(
    response: DataResponse,
    {
      read,
      pricesWanted,
      fallbackInfo,
    }: { read?: DataRequest; pricesWanted?: DataRequest; fallbackInfo?: DataResponse['assetsInfo'] } = {},
  ): Promise<void> {
    const { assetsBalance, assetsPrice } = this.#getState();
    const assetIds = listAssetIds(response);
    const newAssetIds = entriesOf(response.assetsBalance).flatMap(([accountId, balances]) =>
      keysOf(balances).filter((assetId) => !assetsBalance[accountId]?.[assetId]),
    );
    const assetsForPriceUpdate = pricesWanted
      ? [...this.#sources.prices.listHeldAssets(pricesWanted), ...assetIds]
      : newAssetIds;
    const request = pricesWanted ?? { accountsWithSupportedChains: [], chainIds: [] };
    const pricing = this.#fetchPrices({ ...request, assetsForPriceUpdate }).then((prices) => this.#apply(prices));

    const undescribed = assetIds.filter((assetId) => !response.assetsInfo?.[assetId]);
    const assetsInfo = { ...fallbackInfo, ...(await this.#describeMissing(undescribed)) };
    if (keysOf(assetsPrice).length === 0) await waitAtMost(pricing, FIRST_PRICES_PATIENCE_MS);
    mergeDataResponses(response, { assetsInfo });
    if (read) this.#apply(...this.#order.dropOvertaken(response, read));
    else this.#apply(response);
    void this.#catchUpOnListings(assetIds);
    await pricing;
  }

  /** The service may have been silent when a token first came, which must not make it a stranger for good. */
  async #catchUpOnListings(assetIds: CaipAssetType[]): Promise<void> {
    const { assetsInfo: stored, customAssets } = this.#getState();
    const added = Object.values(customAssets).flat();
    const unlisted = assetIds.filter((id) => stored[id] && !isListedToken(stored[id]) && !added.includes(id));
    const { directory } = this.#sources;
    const assetsInfo = {
      ...(await directory.describeAgain(unlisted)),
      ...(await directory.addListings(Object.fromEntries(unlisted.map((id) => [id, stored[id]!])))),
    };
    if (keysOf(assetsInfo).length > 0) this.#apply({ assetsInfo });
  }

  async #describeMissing(assetIds: CaipAssetType[]) {
    const { directory, moxels } = this.#sources;
    const missing = assetIds.filter((assetId) => !this.#getState().assetsInfo[assetId]);
    const known = await directory.describe(missing);
    const told = await moxels.describe(missing.filter((assetId) => !known[assetId]));
    return { ...told, ...(await directory.addListings(told)), ...known };
  }

  async #fetchPrices(request: DataRequest): Promise<DataResponse> {
    const { allowExternalServices, prices } = this.#sources;
    if (!allowExternalServices() || request.assetsForPriceUpdate?.some(isPriceableAsset) === false) return {};
    const { response } = await runMiddlewares([prices.assetsMiddleware], { request, response: {} });
    if (keysOf(response.errors).length > 0) log('Some prices could not be fetched', response.errors);
    return response;
  }
}
