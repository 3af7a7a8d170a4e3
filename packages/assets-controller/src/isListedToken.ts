import type { CaipAssetType } from '@nembra/primitives';
import type { AssetInfo } from './types';

/** Whether the token service has found a token on any list. What a contract or a push says of it has no such count. */
export function isListedToken({ aggregators, occurrences }: Pick<AssetInfo, 'aggregators' | 'occurrences'>): boolean {
  return Boolean(occurrences || aggregators?.length);
}

/**
 * Whether strangers can send an asset to anybody, so that holding it says nothing. On Stellar an account has only the
 * tokens that its owner has let in.
 */
export function canComeUnasked(assetId: CaipAssetType): boolean {
  return /^(eip155|solana|tron):[^/]+\/(erc20|token|trc20):/.test(assetId);
}
