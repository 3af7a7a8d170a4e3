import { FundingAssetStatus } from './records';

/** What is approved, in whole tokens, for a card without a limit. */
export const UNLIMITED_SPENDING_AMOUNT = '1000000000000';

// Purchases use up an approval without a limit as well: it stays one for as long as nobody could reach its end.
const LEAST_UNLIMITED = Number(UNLIMITED_SPENDING_AMOUNT) / 2;

/** How the card may spend a token, from what its issuer may still take. */
export function mapAllowanceToFundingStatus(allowance: number): FundingAssetStatus {
  if (!(allowance > 0)) return FundingAssetStatus.Inactive;
  return allowance >= LEAST_UNLIMITED ? FundingAssetStatus.Active : FundingAssetStatus.Limited;
}
