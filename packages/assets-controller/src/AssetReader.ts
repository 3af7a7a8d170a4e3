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
  /** Applies a response to the state. `read` is the request that it answers completely, failed parts included. */
  apply(response: DataResponse, read?: DataRequest): void;
};

// How long balances wait for their stakes and first prices, so that a part of the value is not shown as the total.
const VALUE_PATIENCE_MS = 1_500;

/** Reads balances from the sources in order, and adds metadata and prices. */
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

  /** Reads and applies assets. Throws only if nothing could be read. */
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

  /** Applies data that a source pushes by itself. */
  async receive(delivered: DataResponse, sourceName: string, request?: DataRequest): Promise<void> {
    const { accountsApi, graduation, rpc, moxels, rpcFallback, prices } = this.#sources;
    const response = normalizeResponse(delivered);
    if (sourceName === prices.getName()) return this.#apply(response);
    if (sourceName === PUSH_SOURCE_NAME) {
      // Pushed metadata contains little more than the symbol, so use it only where there is none.
      const { assetsInfo: pushed, ...balances } = response;
      const gaps = entriesOf(pushed).filter(([assetId]) => !this.#getState().assetsInfo[assetId]);
      return this.#complete(balances, { fallbackInfo: Object.fromEntries(gaps) });
    }
    if (request && sourceName === accountsApi.getName()) {
      await runMiddlewares([graduation.assetsMiddleware, rpcFallback.assetsMiddleware], { request, response });
      // The user's own tokens aren't polled while their node is down. Read them here, so that they are marked as old.
      const unpolled = request.chainIds.filter((chainId) => !rpc.getActiveChainsSync().includes(chainId));
      await this.#readUnlistedCustomAssets({ ...request, chainIds: unpolled }, response);
    }
    if (request?.customAssetsOnly) return this.#completeCustomRead(response, request);
    const isFullRead = [accountsApi, rpc, moxels].some((source) => source.getName() === sourceName);
    await this.#complete(response, { read: isFullRead ? request : undefined });
  }

  async #readBalances(request: DataRequest): Promise<void> {
    const sources = this.#sources.listBalanceSources();
    // Non-EVM chains are served by Moxels. One that hasn't started yet is no failure.
    const { moxels } = this.#sources;
    const isServed = (chainId: CaipChainId) =>
      chainId.startsWith('eip155:') || (sources.includes(moxels) && moxels.getActiveChainsSync().includes(chainId));
    const chainIds = request.chainIds.filter(
      (chainId) => isServed(chainId) && getAccountsOnChain(request, chainId).length > 0,
    );
    // The accounts service answers all its chains at once. Nodes are asked separately, so that a dead one doesn't
    // delay the others.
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

  /**
   * The middlewares of a read: all sources in order, then the step that applies their response. They pass on the
   * chains that could not be read.
   */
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

  /** Applies balances with missing metadata, then loads prices: for new assets, or for all if requested. */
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
    const stakes: DataResponse = {};
    const staking = this.#sources.staked.fetchBeside(response).then((read) => mergeDataResponses(stakes, read));

    const undescribed = assetIds.filter((assetId) => !response.assetsInfo?.[assetId]);
    const assetsInfo = { ...fallbackInfo, ...(await this.#describeMissing(undescribed)) };
    const lacksPrice = newAssetIds.some((id) => !assetsPrice[id]);
    await waitAtMost(Promise.all([staking, lacksPrice && pricing]), VALUE_PATIENCE_MS);
    mergeDataResponses(response, { assetsInfo }, stakes);
    if (read) this.#apply(...this.#order.dropOvertaken(response, read));
    else this.#apply(response);
    void this.#catchUpOnListings(assetIds);
    await pricing;
  }

  /**
   * Loads the missing listing of tokens: if the service failed when a token first appeared, the token must not stay
   * unlisted forever.
   */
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
