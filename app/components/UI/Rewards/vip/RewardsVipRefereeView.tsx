import { AvatarIcon, Figure, ListItem, Screen, Skeleton, Text, TextColor, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { acceptVipRefereeSplash } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { RewardsReferralCodeTag } from '../parts/RewardsReferralCodeTag';
import { formatCompactUsd, formatUsd } from '../utils/formatUtils';
import { ForcedDarkThemeProvider } from './ForcedDarkThemeProvider';
import { useVipRefereeDashboard } from './useVipDashboard';
import { useVipSupport } from './useVipSupport';
import { VipSplash } from './VipSplash';
import { VipTierDetailRow } from './VipTierDetailRow';
import { toPercent } from './VipTierRow';

/** What somebody has whom a VIP has brought. */
export function RewardsVipRefereeView() {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId) ?? '';
  const isAccepted = useSelector(({ rewards }: RootState) => rewards.vipRefereeSplashAccepted[subscriptionId] === true);
  return (
    <ForcedDarkThemeProvider>
      {isAccepted ? (
        <RefereeDashboard />
      ) : (
        <VipSplash
          title={strings('rewards.vip.referee_splash.title')}
          description={strings('rewards.vip.referee_splash.description')}
          onAccept={() => dispatch(acceptVipRefereeSplash(subscriptionId))}
          testID="rewards-vip-referee-splash"
        />
      )}
    </ForcedDarkThemeProvider>
  );
}

function RefereeDashboard() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { dashboard, hasError, isLoading, refetch } = useVipRefereeDashboard();
  const openSupport = useVipSupport(dashboard?.supportId);
  useTrackRewardsPageView({ page_type: 'vip_referee' });
  return (
    <Screen title={strings('rewards.vip.referee_title')} onBack={goBack} testID="rewards-vip-referee-view">
      {dashboard ? (
        <View style={tw('gap-6')}>
          <View style={tw('gap-2')}>
            <Figure amount={formatUsd(dashboard.feesSavedUsd)} testID="rewards-vip-referee-saved" />
            <Text color={TextColor.TextAlternative}>{strings('rewards.vip.fees_saved')}</Text>
          </View>
          <RewardsReferralCodeTag referralCode={dashboard.referredByCode} />
          <View style={tw('gap-3')}>
            <VipTierDetailRow label={strings('rewards.vip.perps_fee')} value={toPercent(dashboard.perpsFeeBips)} />
            <VipTierDetailRow label={strings('rewards.vip.swap_fee')} value={toPercent(dashboard.swapFeeBips)} />
            <VipTierDetailRow
              label={strings('rewards.vip.volume_label')}
              value={formatCompactUsd(dashboard.volumeUsd)}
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
      ) : hasError ? (
        <SectionFailure onRetry={refetch} />
      ) : isLoading ? (
        <Skeleton height={64} />
      ) : (
        <Text color={TextColor.TextAlternative}>{strings('rewards.vip.none')}</Text>
      )}
    </Screen>
  );
}
