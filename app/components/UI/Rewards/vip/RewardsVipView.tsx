import {
  AvatarIcon,
  Figure,
  ListItem,
  ProgressRuler,
  Screen,
  SectionHeader,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { VipDashboard } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import { getCurrentVipTier } from '~/components/UI/RewardsBadge';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { acceptVipSplash } from '~/reducers/rewards';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import type { RootState } from '~/store/types';
import { SectionFailure } from '../dashboard/sections';
import { useTrackRewardsPageView } from '../hooks/useTrackRewardsPageView';
import { formatCompactUsd, formatUsd } from '../utils/formatUtils';
import { ForcedDarkThemeProvider } from './ForcedDarkThemeProvider';
import { useVipDashboard } from './useVipDashboard';
import { useVipEquityMultiplier } from './useVipEquityMultiplier';
import { useVipSupport } from './useVipSupport';
import { VipSplash } from './VipSplash';
import { VipTierDetailRow } from './VipTierDetailRow';
import { VipTierRow } from './VipTierRow';

/** A VIP's tier, what it saves, and the way to the next. */
export function RewardsVipView() {
  const dispatch = useDispatch();
  const subscriptionId = useSelector(selectRewardsSubscriptionId) ?? '';
  const isAccepted = useSelector(({ rewards }: RootState) => rewards.vipSplashAccepted[subscriptionId] === true);
  return (
    <ForcedDarkThemeProvider>
      {isAccepted ? (
        <VipDashboardView />
      ) : (
        <VipSplash
          title={strings('rewards.vip.splash.title')}
          description={strings('rewards.vip.splash.description')}
          onAccept={() => dispatch(acceptVipSplash(subscriptionId))}
          testID="rewards-vip-splash"
        />
      )}
    </ForcedDarkThemeProvider>
  );
}

function VipDashboardView() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { dashboard, hasError, isLoading, refetch } = useVipDashboard();
  useTrackRewardsPageView({ page_type: 'vip' });
  return (
    <Screen title={strings('rewards.vip.title')} onBack={goBack} testID="rewards-vip-view">
      {dashboard ? (
        <VipFigures dashboard={dashboard} />
      ) : hasError ? (
        <SectionFailure onRetry={refetch} />
      ) : isLoading ? (
        <Skeleton height={64} />
      ) : (
        <Text color={TextColor.TextAlternative} style={tw('pt-2')}>
          {strings('rewards.vip.none')}
        </Text>
      )}
    </Screen>
  );
}

function VipFigures({ dashboard }: { dashboard: VipDashboard }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const openSupport = useVipSupport(dashboard.supportId);
  const { tiers, volumeUsd, feesSavedUsd } = dashboard;
  const current = getCurrentVipTier(dashboard);
  const next = tiers.find(({ tier }) => current && tier === current.tier + 1);
  const from = current?.minVolumeUsd ?? 0;
  return (
    <View style={tw('gap-6')}>
      <View style={tw('gap-2')}>
        <Figure amount={formatCompactUsd(volumeUsd)} hasQuietDecimals={false} testID="rewards-vip-volume" />
        <Text color={TextColor.TextAlternative}>{strings('rewards.vip.volume')}</Text>
      </View>
      <View style={tw('gap-2')}>
        <ProgressRuler
          progress={next ? (volumeUsd - from) / (next.minVolumeUsd - from) : 1}
          fields={3}
          ticksPerField={20}
          accessibilityLabel={strings('rewards.vip.ruler')}
        />
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {next
            ? strings('rewards.vip.to_next', {
                volume: formatCompactUsd(Math.max(0, next.minVolumeUsd - volumeUsd)),
                tier: `${next.tier}`,
              })
            : strings('rewards.season.highest')}
        </Text>
      </View>
      <View style={tw('gap-3')}>
        <VipTierDetailRow label={strings('rewards.vip.fees_saved')} value={formatUsd(feesSavedUsd)} />
        <VipTierDetailRow
          label={strings('rewards.vip.revenue_share')}
          value={formatUsd(dashboard.revenueShareUsd)}
          testID="rewards-vip-revenue"
        />
        <EquityMultiplier />
      </View>
      <View>
        <SectionHeader title={strings('rewards.vip.tiers.title')} />
        <View style={tw('-mx-4 gap-1')}>
          {tiers.map((tier) => (
            <VipTierRow key={tier.tier} tier={tier} />
          ))}
        </View>
      </View>
      <View>
        <ListItem
          variant="one-line"
          avatar={<AvatarIcon iconName="Activity" />}
          title={strings('rewards.vip_transactions.title')}
          onPress={() => navigate(RouteNames.REWARDS_VIP_TRANSACTIONS_VIEW)}
          testID="rewards-vip-transactions-row"
        />
        <ListItem
          variant="one-line"
          avatar={<AvatarIcon iconName="Help" />}
          title={strings('rewards.vip.support')}
          onPress={openSupport}
          testID="rewards-vip-support"
        />
      </View>
    </View>
  );
}

function EquityMultiplier() {
  const { data } = useVipEquityMultiplier();
  if (!data) return null;
  const { multiplier, nextEquityUsd, nextMultiplier } = data;
  return (
    <View>
      <VipTierDetailRow
        label={strings('rewards.vip.multiplier')}
        value={`×${multiplier}`}
        testID="rewards-vip-multiplier"
      />
      {nextEquityUsd !== null && nextMultiplier !== null ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {strings('rewards.vip.next_multiplier', {
            amount: formatCompactUsd(nextEquityUsd),
            multiplier: nextMultiplier,
          })}
        </Text>
      ) : null}
    </View>
  );
}
