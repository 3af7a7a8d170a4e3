import { type CaipAssetType, entriesOf, getChainIdOfAsset, keysOf } from '@nembra/primitives';
import type { Middleware } from './middleware';

/**
 * Finds the user's custom tokens that the accounts service lists too. The node is then no longer asked for them: the
 * two sources may be some blocks apart, and the balance would jump between them. The tokens stay in the user's list.
 */
export class CustomAssetGraduationMiddleware {
  /** The assets in the latest complete response, by account and chain. */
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
