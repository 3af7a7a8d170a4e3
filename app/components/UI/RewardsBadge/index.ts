export { RewardsDiscountBadge } from './RewardsDiscountBadge';
export { RewardsVipBadge } from './RewardsVipBadge';
export { getCurrentVipTier, selectIsVip } from './useVipTier';
export { VipIcon } from './VipIcon';
