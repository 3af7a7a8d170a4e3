/*
 * Shows the tier from `useVipTier` as a badge with an icon.
 */
import { strings } from '~/locales/i18n';
import { RewardsDiscountBadge } from '../parts/RewardsDiscountBadge';
import { VipIcon } from '../parts/VipIcon';
import { useVipTier } from './useVipTier';

/** The member's VIP tier, or nothing. */
export function RewardsVipBadge() {
  const tier = useVipTier();
  // A tier of 0 shows nothing, just like a missing one.
  return tier ? (
    <RewardsDiscountBadge
      testID="rewards-vip-badge"
      startIcon={<VipIcon />}
      label={strings('rewards.vip.badge_label', { tier: `${tier}` })}
    />
  ) : null;
}
