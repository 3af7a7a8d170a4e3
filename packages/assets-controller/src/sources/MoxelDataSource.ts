import type { AccountBalancesUpdate } from '@nembra/accounts-controller';
import { KeyringInternalMoxelClient } from '@nembra/moxel-keyring';
import { getChainIdsCaveat, HandlerType, MoxelEndowments, type MoxelRpcRequest } from '@nembra/moxel-utils';
import {
  type CaipAssetType,
  type CaipChainId,
  cleanLabel,
  entriesOf,
  getChainIdOfAsset,
  isCaipAssetType,
  ORIGIN_NEMBRA,
} from '@nembra/primitives';
import { distinct } from '../collections';
import { log } from '../log';
import type { AssetsControllerMessenger } from '../messenger';
import { getAssetType } from '../NativeAssets';
import { getAccountsOnChain } from '../requests';
import { mergeDataResponses } from '../responses';
import type { AssetInfo, DataRequest, DataResponse } from '../types';
import { fetchWithTimeout } from '../waiting';
import { AbstractDataSource, describeFailure, type OnActiveChainsUpdated } from './AbstractDataSource';
import { fetchMoxelPrices } from './moxelPrices';

export const KEYRING_PERMISSION = MoxelEndowments.Keyring;
export const ASSETS_PERMISSION = MoxelEndowments.Assets;

const MOXEL_TIMEOUT_MS = 20_000;

export type MoxelDataSourceOptions = {
  messenger: AssetsControllerMessenger;
  onActiveChainsUpdated: OnActiveChainsUpdated;
  /** Receives the changes that Moxels report. */
  onAssetsUpdate(response: DataResponse, sourceName: string): Promise<void>;
  /** Resolves once Moxels may start after an unlock. Without it, they may start at once. */
  ensureMoxelsMayStart?(): Promise<void>;
};

/** Reads the balances of accounts that Moxels manage, and receives their changes. */
export class MoxelDataSource extends AbstractDataSource {
  readonly #messenger: AssetsControllerMessenger;
  readonly #onAssetsUpdate: MoxelDataSourceOptions['onAssetsUpdate'];
  readonly #clients = new Map<string, KeyringInternalMoxelClient>();
  /** The Moxel that serves each chain. */
  #chainToMoxel: Record<CaipChainId, string> = {};
  /** Counts the unlocks and locks, so that work from before one of them starts nothing afterwards. */
  #period = 0;
  #isStarted = false;

  constructor({ messenger, onActiveChainsUpdated, onAssetsUpdate, ensureMoxelsMayStart }: MoxelDataSourceOptions) {
    super({ name: 'MoxelDataSource', onActiveChainsUpdated });
    this.#messenger = messenger;
    this.#onAssetsUpdate = onAssetsUpdate;
    messenger.subscribe('AccountsController:accountBalancesUpdated', (update) => this.#handleBalances(update));
    messenger.subscribe('KeyringController:unlock', async () => {
      this.#period += 1;
      const period = this.#period;
      await ensureMoxelsMayStart?.();
      if (this.#period !== period) return;
      this.#isStarted = true;
      this.#discover();
    });
    messenger.subscribe('KeyringController:lock', () => this.#stop());
    messenger.subscribe('MoxelController:moxelInstalled', () => this.#discover());
    messenger.subscribe('PermissionController:stateChange', () => this.#discover());
  }

  async fetch(request: DataRequest): Promise<DataResponse> {
    const responses = await Promise.all(request.chainIds.map((chainId) => this.#fetchChain(request, chainId)));
    return mergeDataResponses({}, ...responses);
  }

  /** The metadata that the Moxels return for assets. Unknown assets are left out. */
  async describe(assetIds: readonly CaipAssetType[]): Promise<Record<CaipAssetType, AssetInfo>> {
    const infos: Record<CaipAssetType, AssetInfo> = {};
    await Promise.all(
      this.#groupByMoxel(assetIds).map(async ({ moxelId, assets }) => {
        const handler = HandlerType.OnAssetsLookup;
        try {
          const request = { method: handler, params: { assets } };
          const answer = await fetchWithTimeout(
            this.#messenger.call('MoxelController:handleRequest', { moxelId, origin: ORIGIN_NEMBRA, handler, request }),
            MOXEL_TIMEOUT_MS,
          );
          // The Moxel controller has already checked the response.
          const told = (answer as { assets: Record<CaipAssetType, ToldAsset> }).assets;
          for (const assetId of assets) {
            const info = toAssetInfo(assetId, told[assetId]);
            if (info) infos[assetId] = info;
          }
        } catch (error) {
          log('A Moxel could not describe its assets', { moxelId, error });
        }
      }),
    );
    return infos;
  }

  /** Requests prices from each Moxel for the assets on its chains. A failed Moxel does not affect the others. */
  async fetchPrices(assetIds: readonly CaipAssetType[], currency: string): Promise<DataResponse['assetsPrice']> {
    const answers = this.#groupByMoxel(assetIds).map(async ({ moxelId, assets }) => {
      const ask = (request: MoxelRpcRequest) =>
        fetchWithTimeout(this.#messenger.call('MoxelController:handleRequest', request), MOXEL_TIMEOUT_MS);
      return fetchMoxelPrices(ask, { moxelId, assets, currency }).catch((error) => {
        log('A Moxel could not price its assets', { moxelId, error });
        return {};
      });
    });
    return Object.assign({}, ...(await Promise.all(answers)));
  }

  override destroy(): void {
    this.#stop();
    super.destroy();
  }

  #groupByMoxel(assetIds: readonly CaipAssetType[]): { moxelId: string; assets: CaipAssetType[] }[] {
    const findMoxel = (assetId: CaipAssetType) => this.#chainToMoxel[getChainIdOfAsset(assetId)];
    const moxelIds = distinct(assetIds.flatMap((assetId) => findMoxel(assetId) ?? []));
    return moxelIds.map((moxelId) => ({
      moxelId,
      assets: assetIds.filter((assetId) => findMoxel(assetId) === moxelId),
    }));
  }

  async #fetchChain(request: DataRequest, chainId: CaipChainId): Promise<DataResponse> {
    const response: DataResponse = {};
    try {
      const moxelId = this.#chainToMoxel[chainId];
      if (!moxelId) throw new Error('No Moxel serves the chain');
      const accounts = getAccountsOnChain(request, chainId);
      const own = accounts.filter(({ metadata }) => metadata.moxel?.id === moxelId);
      await Promise.all(
        own.map(async ({ id }) => {
          const told = await fetchWithTimeout(this.#getClient(moxelId).getAccountBalances(id), MOXEL_TIMEOUT_MS);
          const balances = entriesOf(told).filter(([assetId]) => getChainIdOfAsset(assetId) === chainId);
          mergeDataResponses(response, {
            assetsBalance: {
              [id]: Object.fromEntries(balances.map(([key, value]) => [key, { amount: value!.amount }])),
            },
            completeChains: { [id]: [chainId] },
          });
        }),
      );
    } catch (error) {
      response.errors = { [chainId]: describeFailure(error) };
    }
    return response;
  }

  #getClient(moxelId: string): KeyringInternalMoxelClient {
    const client =
      this.#clients.get(moxelId) ?? new KeyringInternalMoxelClient({ messenger: this.#messenger, moxelId });
    this.#clients.set(moxelId, client);
    return client;
  }

  /** Finds the chains that the Moxels with accounts serve. When several name a chain, the first one serves it. */
  #discover(): void {
    if (!this.#isStarted) return;
    const chainToMoxel: Record<CaipChainId, string> = {};
    try {
      for (const { id } of this.#messenger.call('MoxelController:getRunnableMoxels')) {
        const permissions = this.#messenger.call('PermissionController:getPermissions', id);
        if (!permissions?.[KEYRING_PERMISSION]) continue;
        for (const chainId of getChainIdsCaveat(permissions[ASSETS_PERMISSION]) ?? []) {
          chainToMoxel[chainId as CaipChainId] ??= id;
        }
      }
      this.#chainToMoxel = chainToMoxel;
    } catch (error) {
      log('Keyring moxel discovery failed', { error });
      this.#chainToMoxel = {};
    }
    this.updateActiveChains(Object.keys(this.#chainToMoxel) as CaipChainId[]);
  }

  #stop(): void {
    this.#period += 1;
    this.#isStarted = false;
    this.updateActiveChains([]);
  }

  #handleBalances({ balances }: AccountBalancesUpdate): void {
    const assetsBalance: NonNullable<DataResponse['assetsBalance']> = {};
    for (const [accountId, told] of Object.entries(balances)) {
      for (const [assetId, { amount }] of Object.entries(told)) {
        if (!isCaipAssetType(assetId)) {
          log('Skipping moxel balance for malformed asset ID', { assetId });
          continue;
        }
        if (!this.#chainToMoxel[getChainIdOfAsset(assetId)]) continue;
        assetsBalance[accountId] = { ...assetsBalance[accountId], [assetId]: { amount } };
      }
    }
    if (Object.keys(assetsBalance).length === 0) return;
    this.#onAssetsUpdate({ assetsBalance, updateMode: 'merge' }, this.getName()).catch(() => undefined);
  }
}

type ToldAsset = { name?: string; symbol?: string; iconUrl?: string; units: { symbol?: string; decimals: number }[] };

function toAssetInfo(assetId: CaipAssetType, told: ToldAsset | undefined): AssetInfo | undefined {
  const [unit] = told?.units ?? [];
  const symbol = cleanLabel(told?.symbol ?? unit?.symbol ?? '');
  if (!told || !unit || !symbol) return undefined;
  const { iconUrl } = told;
  return {
    type: getAssetType(assetId),
    symbol,
    name: cleanLabel(told.name ?? '') || symbol,
    decimals: unit.decimals,
    ...(iconUrl && { image: iconUrl }),
  };
}
