import { SPENDING_LIMIT_UNSUPPORTED_TOKENS } from './networks';
import { type CardAlert, type CardDetails, CardStatus, type FundingAsset, FundingAssetStatus } from './records';

/** The used share of a spending limit from which the user is warned. */
const NEAR_LIMIT_SHARE = 0.8;

/** The warning that most of the spending limit is used. A frozen card has none. */
export function listLimitAlerts(asset: FundingAsset | null, card: CardDetails | null): CardAlert[] {
  if (card?.status === CardStatus.FROZEN || !isNearLimit(asset)) return [];
  const action = { type: 'navigate', route: 'SpendingLimit' } as const;
  return [{ type: 'close_to_spending_limit', dismissable: true, action }];
}

function isNearLimit(asset: FundingAsset | null): boolean {
  if (asset?.status !== FundingAssetStatus.Limited || !asset.originalSpendingCap) return false;
  if (!asset.chainId.startsWith('eip155:') || SPENDING_LIMIT_UNSUPPORTED_TOKENS.includes(asset.symbol.toUpperCase())) {
    return false;
  }
  const approved = Number(asset.originalSpendingCap);
  return approved > 0 && (approved - Number(asset.spendingCap)) / approved >= NEAR_LIMIT_SHARE;
}
