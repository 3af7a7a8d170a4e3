/*
 * Supplies VipPage with the texts, the dashboard hook and the body for a VIP. VipPage runs the
 * hook and mounts VipFigures only when there is a dashboard, so the body can read its fields
 * without checks. The tiers, the progress and the savings all come from that one object, whereas
 * the equity multiplier has its own request and shows up independently. From the rows at the
 * bottom the member goes on to the trades or to support.
 */
import {
  AvatarIcon,
  Figure,
  ListItem,
  ProgressRuler,
  SectionHeader,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { VipDashboard } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { getCurrentVipTier } from '~/components/UI/RewardsBadge';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { formatCompactUsd, formatUsd } from '../utils/formatUtils';
import { useVipDashboard } from './useVipDashboard';
import { useVipEquityMultiplier } from './useVipEquityMultiplier';
import { useVipSupport } from './useVipSupport';
import { VipPage } from './VipPage';
import { VipTierDetailRow } from './VipTierDetailRow';
import { VipTierRow } from './VipTierRow';

/** Shows a VIP's tier, its savings, and the next tier. */
export const RewardsVipView = () => (
  <VipPage
    title={strings('rewards.vip.title')}
    splash={{
      title: strings('rewards.vip.splash.title'),
      description: strings('rewards.vip.splash.description'),
      field: 'vipSplashAccepted',
    }}
    pageType="vip"
    testID="rewards-vip"
    useDashboard={useVipDashboard}
    Content={VipFigures}
  />
);

/**
 * The distance to the next tier is masked like the volume itself, because the volume could be
 * worked out from it and the minimum that the tier list shows.
 */
function VipFigures({ dashboard }: { dashboard: VipDashboard }) {
  const tw = useTailwind();
  const mask = useMask();
  const { navigate } = useNavigation<NavigationReference>();
  const openSupport = useVipSupport(dashboard.supportId);
  const { tiers, volumeUsd, feesSavedUsd } = dashboard;
  const current = getCurrentVipTier(dashboard);
  // Matched by number and not by position, so the order of the tiers does not matter. A member in
  // the highest tier has no next one, which fills the ruler and changes the text below it.
  const next = tiers.find(({ tier }) => current && tier === current.tier + 1);
  // Progress starts at the minimum of the current tier, not at zero. With a minimum of 1,000,000,
  // a next tier at 5,000,000 and a volume of 2,000,000, the ruler stands at 1,000,000 / 4,000,000
  // = 0.25 and 3,000,000 remain.
  const from = current?.minVolumeUsd ?? 0;
  // The remaining volume is kept at 0 or above, for a volume that has passed the next minimum
  // while the tier is still the old one. The negative margin around the tier rows cancels their
  // own horizontal padding: their texts line up with the rest of the page, and the gradient of the
  // current tier reaches further out.
  return (
    <View style={tw('gap-6')}>
      <View style={tw('gap-2')}>
        <Figure amount={mask(formatCompactUsd(volumeUsd))} hasQuietDecimals={false} testID="rewards-vip-volume" />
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
                volume: mask(formatCompactUsd(Math.max(0, next.minVolumeUsd - volumeUsd))),
                tier: `${next.tier}`,
              })
            : strings('rewards.season.highest')}
        </Text>
      </View>
      <View style={tw('gap-3')}>
        <VipTierDetailRow label={strings('rewards.vip.fees_saved')} value={mask(formatUsd(feesSavedUsd))} />
        <VipTierDetailRow
          label={strings('rewards.vip.revenue_share')}
          value={mask(formatUsd(dashboard.revenueShareUsd))}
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
  // Loading and failure look the same here: the row is left out, and the rest of the page does not
  // wait for it.
  if (!data) return null;
  const { multiplier, nextEquityUsd, nextMultiplier } = data;
  // The hint needs both values. They are compared with null, so a 0 would still be shown.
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
