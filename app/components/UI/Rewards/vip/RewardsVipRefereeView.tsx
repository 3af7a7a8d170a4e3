/*
 * Shows a referred member's savings, referral code, fees and volume. The view itself only
 * configures `VipPage` with its texts, the splash field, the dashboard hook and the component for
 * the content. The hook is handed over uncalled, and `RefereeFigures` takes the resulting
 * dashboard as a prop, so it does no loading of its own.
 */
import { AvatarIcon, Figure, ListItem, Text, TextColor, useTailwind } from '@nembra/design-system';
import type { VipRefereeDashboard } from '@nembra/rewards-controller';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { RewardsReferralCodeTag } from '../parts/RewardsReferralCodeTag';
import { formatCompactUsd, formatUsd } from '../utils/formatUtils';
import { useVipRefereeDashboard } from './useVipDashboard';
import { useVipSupport } from './useVipSupport';
import { VipPage } from './VipPage';
import { VipTierDetailRow } from './VipTierDetailRow';
import { toPercent } from './VipTierRow';

/** The page for members whom a VIP has referred. */
export const RewardsVipRefereeView = () => (
  <VipPage
    title={strings('rewards.vip.referee_title')}
    splash={{
      title: strings('rewards.vip.referee_splash.title'),
      description: strings('rewards.vip.referee_splash.description'),
      field: 'vipRefereeSplashAccepted',
    }}
    pageType="vip_referee"
    testID="rewards-vip-referee"
    useDashboard={useVipRefereeDashboard}
    Content={RefereeFigures}
  />
);

/**
 * The dashboard must be present when this renders, as its fields are read without a check.
 */
function RefereeFigures({ dashboard }: { dashboard: VipRefereeDashboard }) {
  const tw = useTailwind();
  // The mask is applied to the member's own amounts, the fees saved and the volume, after they
  // have been formatted as text. The fee rates and the referral code are shown unmasked.
  const mask = useMask();
  // The handler is tied to this dashboard's support id and is used by the help row at the bottom.
  const openSupport = useVipSupport(dashboard.supportId);
  return (
    <View style={tw('gap-6')}>
      <View style={tw('gap-2')}>
        <Figure amount={mask(formatUsd(dashboard.feesSavedUsd))} testID="rewards-vip-referee-saved" />
        <Text color={TextColor.TextAlternative}>{strings('rewards.vip.fees_saved')}</Text>
      </View>
      <RewardsReferralCodeTag referralCode={dashboard.referredByCode} />
      <View style={tw('gap-3')}>
        <VipTierDetailRow label={strings('rewards.vip.perps_fee')} value={toPercent(dashboard.perpsFeeBips)} />
        <VipTierDetailRow label={strings('rewards.vip.swap_fee')} value={toPercent(dashboard.swapFeeBips)} />
        <VipTierDetailRow
          label={strings('rewards.vip.volume_label')}
          value={mask(formatCompactUsd(dashboard.volumeUsd))}
        />
      </View>
      <ListItem
        variant="one-line"
        avatar={<AvatarIcon iconName="Help" />}
        title={strings('rewards.vip.support')}
        onPress={openSupport}
        testID="rewards-vip-support"
      />
    </View>
  );
}
