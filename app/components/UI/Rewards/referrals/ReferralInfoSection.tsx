import { FontWeight, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { getCurrentVipTier, selectIsVip } from '~/components/UI/RewardsBadge';
import { strings } from '~/locales/i18n';
import { RewardsErrorBanner } from '../parts/banners';
import { useVipDashboard } from '../vip/useVipDashboard';
import { VipTierDetailRow } from '../vip/VipTierDetailRow';

export const REFERRAL_INFO_SECTION_TEST_IDS = {
  GENERIC: 'referral-info-section-generic',
  VIP: 'referral-info-section-vip',
  VIP_SKELETON: 'referral-info-section-vip-skeleton',
  VIP_ERROR: 'referral-info-section-vip-error',
  VIP_REFERRALS_VALUE: 'referral-info-section-vip-referrals-value',
  VIP_REVENUE_SHARE_VALUE: 'referral-info-section-vip-revenue-share-value',
} as const;
const ids = REFERRAL_INFO_SECTION_TEST_IDS;

/** Explains what referrals bring. VIPs also see figures. */
export function ReferralInfoSection() {
  return useSelector(selectIsVip) ? <VipInfo /> : <GenericInfo />;
}

function GenericInfo() {
  const tw = useTailwind();
  return (
    <View style={tw('gap-1')} testID={ids.GENERIC}>
      <Text variant={TextVariant.HeadingMd} fontWeight={FontWeight.Bold}>
        {strings('rewards.referral.info.title')}
      </Text>
      <Text color={TextColor.TextAlternative}>{strings('rewards.referral.info.description')}</Text>
    </View>
  );
}

function VipInfo() {
  const tw = useTailwind();
  const { dashboard, hasError, isLoading, refetch } = useVipDashboard();
  const tier = getCurrentVipTier(dashboard);
  if (!dashboard) {
    if (hasError) {
      return (
        <RewardsErrorBanner
          title={strings('rewards.section_error.title')}
          description={strings('rewards.section_error.description')}
          confirmButtonLabel={strings('rewards.try_again')}
          onConfirm={refetch}
          testID={ids.VIP_ERROR}
        />
      );
    }
    // A member who is no longer a VIP has no figures.
    return isLoading ? <Skeleton height={96} testID={ids.VIP_SKELETON} /> : <GenericInfo />;
  }
  return (
    <View style={tw('gap-3')} testID={ids.VIP}>
      <Text variant={TextVariant.HeadingMd} fontWeight={FontWeight.Bold}>
        {strings('rewards.referral.vip.title')}
      </Text>
      <VipTierDetailRow
        label={strings('rewards.referral.vip.referrals')}
        value={`${dashboard.totalReferees}`}
        testID={ids.VIP_REFERRALS_VALUE}
      />
      <VipTierDetailRow
        label={strings('rewards.referral.vip.revenue_share')}
        value={tier ? formatPercent(tier.revenueShareBips / 100) : '—'}
        testID={ids.VIP_REVENUE_SHARE_VALUE}
      />
    </View>
  );
}
