import {
  type CaipAssetType,
  type CaipChainId,
  DecimalsSchema,
  entriesOf,
  getChainIdOfAsset,
  keysOf,
  normalizeAssetId,
  resemblesAddress,
} from '@nembra/primitives';
import * as v from 'valibot';
import { isNativeAsset } from './NativeAssets';
import type { AssetInfo } from './types';

const TextSchema = v.pipe(v.string(), v.nonEmpty());
const TableSchema = v.pipe(
  v.string(),
  v.parseJson(),
  v.record(
    v.pipe(
      v.string(),
      v.check((assetId) => resemblesAddress(/^eip155:\d+\/erc20:(.+)$/.exec(assetId)?.[1] ?? '')),
    ),
    v.object({ symbol: TextSchema, name: TextSchema, decimals: DecimalsSchema }),
  ),
);

/**
 * The tokens that are listed even for an account without them. They are set in the build, since listing a token
 * vouches for it.
 */
export class DefaultTrackedAssets {
  readonly #infos: Record<CaipAssetType, AssetInfo>;

  /** `json`: the symbol, name and decimals of ERC-20 tokens by their CAIP-19 ids. Throws for anything else. */
  constructor(json = '{}') {
    const table = v.safeParse(TableSchema, json);
    if (!table.success) throw new Error('The default tracked assets are no table of ERC-20 tokens by asset id');
    this.#infos = Object.fromEntries(
      entriesOf(table.output).map(([assetId, info]) => [normalizeAssetId(assetId), { type: 'erc20', ...info }]),
    );
  }

  listOnChain(chainId: CaipChainId): CaipAssetType[] {
    return keysOf(this.#infos).filter((assetId) => getChainIdOfAsset(assetId) === chainId);
  }

  getDefaultAssetMetadata(assetId: CaipAssetType): AssetInfo | undefined {
    return this.#infos[assetId];
  }

  /** True for default tokens and native coins. */
  isAlwaysListed(assetId: CaipAssetType): boolean {
    return isNativeAsset(assetId) || assetId in this.#infos;
  }
}
