import { isSameAddress } from '@nembra/primitives';
import type { FundingAsset } from './records';

export type FundingIdentity = Pick<FundingAsset, 'walletAddress' | 'symbol' | 'chainId'>;

/** Whether two entries are the same asset of the same wallet, as issuers distinguish them. */
export const isSameFundingAsset = (left: FundingIdentity, right: FundingIdentity): boolean =>
  left.chainId === right.chainId &&
  left.symbol.toUpperCase() === right.symbol.toUpperCase() &&
  isSameAddress(left.walletAddress, right.walletAddress);

/** The assets with the chosen one first; the others keep their order. */
export function reorderAssets(chosen: FundingIdentity, assets: readonly FundingAsset[]): FundingAsset[] {
  let next = 2;
  return assets
    .map((asset) => ({ ...asset, priority: isSameFundingAsset(asset, chosen) ? 1 : next++ }))
    .sort((left, right) => left.priority - right.priority);
}

/** The asset that pays the next purchase: the first one with a spendable balance. */
export function pickPrimaryAsset(assets: readonly FundingAsset[]): FundingAsset | null {
  return assets.find(({ spendableBalance }) => Number(spendableBalance) > 0) ?? assets[0] ?? null;
}
