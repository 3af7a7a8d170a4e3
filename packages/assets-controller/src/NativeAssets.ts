import type { ApiPlatformClient } from '@nembra/api-platform-client';
import { type FetchFunction, fetchJson } from '@nembra/controller-host';
import {
  type CaipAssetType,
  type CaipChainId,
  getChainIdOfAsset,
  getHexEvmChainId,
  getNativeTokenAddress,
  isSafeChainId,
  NATIVE_ASSETS,
  normalizeAssetId,
  SPOT_PRICES_SUPPORT_INFO,
  ZERO_ADDRESS,
} from '@nembra/primitives';
import { log } from './log';
import type { AssetInfo, NativeAssetMap } from './types';

export type ChainRegistry = { url: string; fetchFunction?: FetchFunction };

const QUERY_KEY = ['assets', 'nativeAssets'];
const FOR_EVER = Number.POSITIVE_INFINITY;

/** Knows the native coin of every chain: from the wallet's own table, and for other chains from a public registry. */
export class NativeAssets {
  readonly #apiClient: ApiPlatformClient;
  readonly #registry: ChainRegistry;
  readonly #constantMap = buildNativeAssetsFromConstant();
  #hasAsked = false;

  constructor({ apiClient, registry }: { apiClient: ApiPlatformClient; registry: ChainRegistry }) {
    this.#apiClient = apiClient;
    this.#registry = registry;
  }

  /** Requests the registry once per run. */
  initializeNativeAssetsMap(): void {
    if (this.#hasAsked) return;
    this.#hasAsked = true;
    const queryFn = () => buildNativeAssetsFromApi(this.#registry);
    // The query starts before the seed is set: otherwise it would find fresh data and never send its request.
    this.#apiClient.queryClient
      .fetchQuery({ queryKey: QUERY_KEY, queryFn, staleTime: FOR_EVER, gcTime: FOR_EVER })
      .catch((error) => log('Failed to populate native asset cache, falling back to seed data', error));
    this.#apiClient.setCachedData(QUERY_KEY, this.#constantMap);
  }

  getNativeAssetMap(): NativeAssetMap {
    return this.#apiClient.queryClient.getQueryData<NativeAssetMap>(QUERY_KEY) ?? this.#constantMap;
  }

  /** The coin of an EVM chain that no list contains has the zero address. */
  getNativeAssetId(chainId: CaipChainId): CaipAssetType | undefined {
    const listed = NATIVE_ASSETS[chainId]?.assetId ?? this.getNativeAssetMap()[chainId];
    return listed ?? (chainId.startsWith('eip155:') ? `${chainId}/erc20:${ZERO_ADDRESS}` : undefined);
  }
}

// All ids of the map have the namespace "slip44", so the map is not needed here.
export function isNativeAsset(assetId: CaipAssetType): boolean {
  return assetId.includes('/slip44:') || assetId.endsWith(`/erc20:${ZERO_ADDRESS}`);
}

/** Polygon's coin also has a token contract. Stored under that id too, it would count twice. */
export function isAliasOfCoin(assetId: CaipAssetType): boolean {
  const chainId = getHexEvmChainId(getChainIdOfAsset(assetId));
  return !!chainId && !isNativeAsset(assetId) && assetId.endsWith(`/erc20:${getNativeTokenAddress(chainId)}`);
}

export function getAssetType(assetId: CaipAssetType): AssetInfo['type'] {
  if (isNativeAsset(assetId)) return 'native';
  return /^solana:[^/]+\/token:/.test(assetId) ? 'spl' : 'erc20';
}

export function buildNativeAssetsFromConstant(): NativeAssetMap {
  return Object.fromEntries(
    Object.values(SPOT_PRICES_SUPPORT_INFO).map((assetId) => [getChainIdOfAsset(assetId), normalizeAssetId(assetId)]),
  );
}

/** Never throws: without the registry, the map contains only the built-in coins. */
export async function buildNativeAssetsFromApi({ url, fetchFunction }: ChainRegistry): Promise<NativeAssetMap> {
  const map = buildNativeAssetsFromConstant();
  const chains = await fetchJson(`${url}/chains.json`, { fetchFunction, timeoutMs: 10_000 }).catch(() => []);
  for (const chain of Array.isArray(chains) ? chains : []) {
    const { chainId, slip44 } = chain ?? {};
    if (typeof chainId !== 'number' || !isSafeChainId(chainId) || !Number.isSafeInteger(slip44) || slip44 < 1) continue;
    map[`eip155:${chainId}`] ??= `eip155:${chainId}/slip44:${slip44}`;
  }
  return map;
}
