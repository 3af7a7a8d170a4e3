import { type FundingAsset, FundingAssetStatus } from './records';

/** The approved amount, in whole tokens, for a card without a limit. */
export const UNLIMITED_SPENDING_AMOUNT = '1000000000000';

// Purchases reduce an unlimited approval too; it counts as unlimited while at least half of it is left.
const LEAST_UNLIMITED = Number(UNLIMITED_SPENDING_AMOUNT) / 2;

/** The status of a token, from the allowance that the issuer has left. */
export function mapAllowanceToFundingStatus(allowance: number): FundingAssetStatus {
  if (!(allowance > 0)) return FundingAssetStatus.Inactive;
  return allowance >= LEAST_UNLIMITED ? FundingAssetStatus.Active : FundingAssetStatus.Limited;
}

/** The asset with no more to spend than `allowance`. A higher allowance counts only once the issuer has accepted it. */
export function lowerSpendingCap(asset: FundingAsset, allowance: string): FundingAsset {
  const most = Number(allowance);
  if (!(most < Number(asset.spendingCap))) return asset;
  return {
    ...asset,
    spendingCap: allowance,
    spendableBalance: Number(asset.spendableBalance) < most ? asset.spendableBalance : allowance,
    status: mapAllowanceToFundingStatus(most),
  };
}
