import { type CaipAssetType, entriesOf, getChainIdOfAsset, keysOf } from '@nembra/primitives';
import type { Middleware } from './middleware';

/**
 * A token that the user added graduates while the accounts service lists it: the node is then not asked for it too, or
 * two sources that are some blocks apart would take turns at its amount. It stays among the user's own.
 */
export class CustomAssetGraduationMiddleware {
  /** What the latest full answer held, by account and chain. */
  readonly #listed = new Map<string, Set<CaipAssetType>>();

  hasGraduated(accountId: string, assetId: CaipAssetType): boolean {
    return this.#listed.get(`${accountId} ${getChainIdOfAsset(assetId)}`)?.has(assetId) ?? false;
  }

  readonly assetsMiddleware: Middleware = (context, next) => {
    const { completeChains, assetsBalance } = context.response;
    for (const [accountId, chainIds] of entriesOf(completeChains)) {
      const listed = new Set(keysOf(assetsBalance?.[accountId]));
      for (const chainId of chainIds) this.#listed.set(`${accountId} ${chainId}`, listed);
    }
    return next(context);
  };
}
