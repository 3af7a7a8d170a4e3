import type { CaipAssetType } from '@nembra/primitives';
import type { AssetInfo } from './types';

/** Whether the token service has found a token on any list. Metadata from a contract or a push have no such data. */
export function isListedToken({ aggregators, occurrences }: Pick<AssetInfo, 'aggregators' | 'occurrences'>): boolean {
  return Boolean(occurrences || aggregators?.length);
}

/**
 * Whether anyone can send the asset to an account without its consent, so that holding it proves nothing. On Stellar
 * an account receives only tokens that its owner has accepted.
 */
export function canComeUnasked(assetId: CaipAssetType): boolean {
  return /^(eip155|solana|tron):[^/]+\/(erc20|token|trc20):/.test(assetId);
}
