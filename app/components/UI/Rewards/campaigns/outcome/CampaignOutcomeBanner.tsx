import {
  FontWeight,
  Icon,
  IconColor,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useReducedMotion,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import type { Campaign } from '@nembra/rewards-controller';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { strings } from '~/locales/i18n';
import { buildRoundedRectBorderPolyline, pointAtLengthOnBorderPolyline } from '~/util/borderPolyline';
import { REWARDS_VIEW_SELECTORS as ids } from '../../testIds';
import { navigateToRewardsRoute } from '../../utils/navigateToRewardsRoute';
import { formatWholeUsd } from '../formatWholeUsd';
import { findOutcomeKind, type OutcomeKind } from './outcomeKinds';

const RADIUS = 12;
const STROKE = 1.5;
const SPARK = 6;
const ROUND_MS = 6_000;

/** Shows a participant how a campaign has ended. Winners get to their prize from here. */
export function CampaignOutcomeBanner({ campaign }: { campaign: Campaign }) {
  const kind = findOutcomeKind(campaign.type);
  return kind ? <OutcomeOfKind key={campaign.type} kind={kind} campaign={campaign} /> : null;
}

function OutcomeOfKind({
  kind: { useOutcome, getWinnerNavigation },
  campaign,
}: {
  kind: OutcomeKind;
  campaign: Campaign;
}) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { outcome } = useOutcome(campaign.id);
  if (!outcome) return null;
  if (outcome.status !== 'won') {
    return (
      <View style={[tw('p-4'), { borderRadius: RADIUS }, tw('bg-muted')]} testID={ids.CAMPAIGN_OUTCOME}>
        <Text color={TextColor.TextAlternative}>
          {strings(outcome.status === 'pending' ? 'rewards.campaign_outcome.pending' : 'rewards.campaign_outcome.lost')}
        </Text>
      </View>
    );
  }
  const open = () => {
    const { route, params } = getWinnerNavigation(campaign);
    navigateToRewardsRoute(navigation, route, params as never);
  };
  return (
    <Touchable onPress={open} accessibilityRole="button" testID={ids.CAMPAIGN_OUTCOME}>
      <SparklingBorder>
        <View style={tw('flex-row items-center gap-3 p-4')}>
          <Icon name="Trophy" color={IconColor.PrimaryDefault} />
          <View style={tw('flex-1')}>
            <Text fontWeight={FontWeight.Medium}>{strings('rewards.campaign_outcome.won')}</Text>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {outcome.prizeUsd
                ? strings('rewards.campaign_outcome.claim_prize', { prize: formatWholeUsd(outcome.prizeUsd) })
                : strings('rewards.campaign_outcome.claim')}
            </Text>
          </View>
          <Icon name="ArrowRight" color={IconColor.IconAlternative} />
        </View>
      </SparklingBorder>
    </Touchable>
  );
}

/** Draws a border with a spark that travels along it, unless the user wants less motion. */
function SparklingBorder({ children }: { children: React.ReactNode }) {
  const colors = useThemeColors();
  const isStill = useReducedMotion();
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  const border = useMemo(
    () => (width > 0 && height > 0 ? buildRoundedRectBorderPolyline(width, height, RADIUS, STROKE) : undefined),
    [width, height],
  );
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
      style={{ borderRadius: RADIUS, borderWidth: STROKE, borderColor: colors['primary-default'] }}
    >
      {children}
      {border && !isStill ? <Spark border={border} color={colors['primary-default']} /> : null}
    </View>
  );
}

type Border = ReturnType<typeof buildRoundedRectBorderPolyline>;

function Spark({ border, color }: { border: Border; color: string | undefined }) {
  const { xs, ys, cum, n, perimeter } = border;
  const travelled = useSharedValue(0);
  useEffect(() => {
    travelled.value = 0;
    travelled.value = withRepeat(withTiming(perimeter, { duration: ROUND_MS, easing: Easing.linear }), -1);
    return () => cancelAnimation(travelled);
  }, [travelled, perimeter]);
  const place = useAnimatedStyle(() => {
    const { x, y } = pointAtLengthOnBorderPolyline(travelled.value, xs, ys, cum, n, perimeter);
    // Positions are relative to the inside of the border.
    const offset = STROKE + SPARK / 2;
    return { transform: [{ translateX: x - offset }, { translateY: y - offset }] };
  }, [xs, ys, cum, n, perimeter]);
  return (
    <Animated.View
      aria-hidden
      style={[
        { position: 'absolute', left: 0, top: 0, width: SPARK, height: SPARK, borderRadius: SPARK / 2 },
        { backgroundColor: color, pointerEvents: 'none' },
        place,
      ]}
    />
  );
}
