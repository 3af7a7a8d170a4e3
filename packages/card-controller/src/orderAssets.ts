import { isSameAddress } from '@nembra/primitives';
import type { FundingAsset } from './records';

type Identity = Pick<FundingAsset, 'walletAddress' | 'symbol' | 'chainId'>;

/** One asset of one wallet, as issuers tell assets apart. */
export const isSameFundingAsset = (left: Identity, right: Identity): boolean =>
  left.chainId === right.chainId &&
  left.symbol.toUpperCase() === right.symbol.toUpperCase() &&
  isSameAddress(left.walletAddress, right.walletAddress);

/** The assets with the chosen one first and the others behind it, in their order. */
export function reorderAssets(chosen: Identity, assets: readonly FundingAsset[]): FundingAsset[] {
  let next = 2;
  return assets
    .map((asset) => ({ ...asset, priority: isSameFundingAsset(asset, chosen) ? 1 : next++ }))
    .sort((left, right) => left.priority - right.priority);
}

/** The one that the next purchase is paid from: the first with something to spend. */
export function pickPrimaryAsset(assets: readonly FundingAsset[]): FundingAsset | null {
  return assets.find(({ spendableBalance }) => Number(spendableBalance) > 0) ?? assets[0] ?? null;
}
