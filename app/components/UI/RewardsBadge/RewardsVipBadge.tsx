/*
 * Passes the tier from useVipTier to the general badge as a translated label.
 */
import { strings } from '~/locales/i18n';
import { RewardsDiscountBadge } from './RewardsDiscountBadge';
import { useVipTier } from './useVipTier';
import { VipIcon } from './VipIcon';

/** The member's VIP tier. Hidden for other users. */
export function RewardsVipBadge() {
  const tier = useVipTier();
  // Tests for a truthy number, so 0 hides the badge just as null does.
  return tier ? (
    <RewardsDiscountBadge
      testID="rewards-vip-badge"
      startIcon={<VipIcon />}
      label={strings('rewards.vip.badge_label', { tier: `${tier}` })}
    />
  ) : null;
}
