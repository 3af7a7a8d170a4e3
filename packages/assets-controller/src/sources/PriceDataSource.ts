import type { ApiPlatformClient, MarketData } from '@nembra/api-platform-client';
import {
  type CaipAssetType,
  entriesOf,
  getChainIdOfAsset,
  isCaipAssetType,
  isStakingContractAssetId,
  keysOf,
  NATIVE_ASSETS,
  safeNormalizeAssetId,
  toBatches,
} from '@nembra/primitives';
import { distinct } from '../collections';
import { log } from '../log';
import { mergeDataResponses } from '../responses';
import type { AssetPrice, AssetsControllerState, DataRequest, DataResponse } from '../types';
import { AbstractDataSource, describeFailure } from './AbstractDataSource';
import type { Middleware } from './middleware';

export type PriceDataSourceOptions = {
  apiClient: ApiPlatformClient;
  getAssetsState(): AssetsControllerState;
  getOwnPriceUsd?: GetOwnPriceUsd;
  /** Loads prices of assets on chains that the prices service does not support. */
  fetchMoxelPrices?(assetIds: CaipAssetType[], currency: string): Promise<DataResponse['assetsPrice']>;
};

/** A token's price in dollars that the app knows itself. It is used when the prices service has none. */
export type GetOwnPriceUsd = (assetId: CaipAssetType) => number | undefined;

const BATCH_SIZE = 50;
const PAUSE_MS = 180_000;
// Retries soon, since the home screen shows no total until there are prices.
const PAUSE_AFTER_FAILURE_MS = 60_000;

/** Only assets on main networks that the wallet knows have prices. A staked coin has the coin's price. */
export function isPriceableAsset(assetId: string): boolean {
  const coin = NATIVE_ASSETS[getChainIdOfAsset(assetId)];
  return (
    isCaipAssetType(assetId) && !!coin && !coin.assetId.endsWith('/slip44:1') && !isStakingContractAssetId(assetId)
  );
}

/** Loads the prices of the accounts' assets, in the selected currency and in dollars. */
export class PriceDataSource extends AbstractDataSource {
  readonly #options: PriceDataSourceOptions;

  constructor(options: PriceDataSourceOptions) {
    super({ name: 'PriceDataSource', pollInterval: PAUSE_MS });
    this.#options = options;
  }

  invalidatePriceCache(): void {
    this.#options.apiClient.prices.invalidatePrices();
  }

  /** Passes on all chains, since prices do not complete a chain. */
  override get assetsMiddleware(): Middleware {
    return async (context, next) => {
      mergeDataResponses(context.response, await this.fetch(context.request));
      return next(context);
    };
  }

  /** A failed batch does not affect the others; its chains are in `errors`. */
  async fetch(request: DataRequest): Promise<DataResponse> {
    const { getAssetsState, getOwnPriceUsd = () => undefined } = this.#options;
    const { selectedCurrency: currency, assetsPrice: pricesBefore } = getAssetsState();
    const wanted = request.assetsForPriceUpdate ?? this.listHeldAssets(request);
    const assetIds = distinct(wanted.map(safeNormalizeAssetId)).filter(isPriceableAsset);
    const elsewhere = distinct(wanted).filter((assetId) => !NATIVE_ASSETS[getChainIdOfAsset(assetId)]);
    const askingMoxels = elsewhere.length > 0 ? this.#options.fetchMoxelPrices?.(elsewhere, currency) : undefined;
    const found: [CaipAssetType, MarketData, usdPrice: number][] = [];
    const unpricedAssets: CaipAssetType[] = [];
    const unread: CaipAssetType[] = [];
    const errors: Record<string, string> = {};
    for (const batch of toBatches(assetIds, BATCH_SIZE)) {
      try {
        const currencies = distinct([currency, 'usd']);
        const answers = await Promise.all(currencies.map((asked) => this.#ask(batch, asked, request.forceUpdate)));
        for (const assetId of batch) {
          const [record, usdRecord] = [answers[0]?.get(assetId), answers.at(-1)?.get(assetId)];
          if (record && usdRecord) found.push([assetId, record, usdRecord.price]);
          else if (record !== null && getAssetsState().assetsPrice[assetId]) unread.push(assetId);
          else unpricedAssets.push(assetId);
        }
      } catch (error) {
        log('Failed to fetch prices', { error, assetCount: batch.length });
        unread.push(...batch);
        for (const assetId of batch) errors[getChainIdOfAsset(assetId)] = describeFailure(error);
      }
    }
    this.poller.intervalMs = keysOf(errors).length > 0 ? PAUSE_AFTER_FAILURE_MS : PAUSE_MS;
    const lastUpdated = Date.now();
    const assetsPrice: Record<CaipAssetType, AssetPrice> = { ...(await askingMoxels) };
    for (const [assetId, record, usdPrice] of found) {
      assetsPrice[assetId] = { ...record, assetPriceType: 'fungible', currency, usdPrice, lastUpdated };
    }
    const rate = this.#readDollarRate(currency, assetsPrice);
    const own = rate === undefined ? [] : unpricedAssets.filter((assetId) => getOwnPriceUsd(assetId) !== undefined);
    for (const assetId of own) {
      const usdPrice = getOwnPriceUsd(assetId)!;
      assetsPrice[assetId] = { assetPriceType: 'fungible', currency, usdPrice, price: usdPrice * rate!, lastUpdated };
    }
    // A failed request must not mark a price as stale that has arrived meanwhile. Prices are compared, not times,
    // since clocks can be set back.
    const now = getAssetsState();
    const unreadPrices = unread.filter(
      (assetId) => now.selectedCurrency === currency && now.assetsPrice[assetId] === pricesBefore[assetId],
    );
    return {
      assetsPrice,
      unpricedAssets: unpricedAssets.filter((assetId) => !own.includes(assetId)),
      unreadPrices,
      errors,
      updateMode: 'merge',
    };
  }

  /** Networks that the home hides are included: people also pay there, and type those amounts in money. */
  protected override poll(subscriptionId: string, changes: Partial<DataRequest> = { chainIds: [] }): Promise<void> {
    return super.poll(subscriptionId, changes);
  }

  /** The assets that a request's accounts hold on its chains. Empty lists mean all accounts or all chains. */
  listHeldAssets({ accountsWithSupportedChains, chainIds }: DataRequest): CaipAssetType[] {
    const accountIds = new Set(accountsWithSupportedChains.map(({ account }) => account.id));
    const assetIds = entriesOf(this.#options.getAssetsState().assetsBalance)
      .filter(([accountId]) => accountIds.size === 0 || accountIds.has(accountId))
      .flatMap(([, balances]) => keysOf(balances))
      .filter(
        (assetId) => chainIds.length === 0 || (isWellFormed(assetId) && chainIds.includes(getChainIdOfAsset(assetId))),
      );
    return distinct(assetIds);
  }

  /** Every price comes in both currencies, so any one of them gives the exchange rate of the dollar. */
  #readDollarRate(currency: string, fresh: Record<CaipAssetType, AssetPrice>): number | undefined {
    if (currency === 'usd') return 1;
    const known = [...Object.values(fresh), ...Object.values(this.#options.getAssetsState().assetsPrice)];
    const record = known.find(({ price, usdPrice, currency: own }) => own === currency && price > 0 && usdPrice);
    return record && record.price / record.usdPrice!;
  }

  async #ask(assetIds: CaipAssetType[], currency: string, forceUpdate: boolean | undefined) {
    const { prices } = this.#options.apiClient;
    const options = forceUpdate ? { staleTime: 0 } : undefined;
    const answer = await prices.fetchV3SpotPrices(assetIds, { currency, includeMarketData: true }, options);
    return new Map(Object.entries(answer).map(([assetId, record]) => [safeNormalizeAssetId(assetId), record]));
  }
}

function isWellFormed(assetId: string): boolean {
  if (isCaipAssetType(assetId)) return true;
  log('Skipping malformed asset ID in balance state', { assetId });
  return false;
}
