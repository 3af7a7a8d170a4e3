/*
 * Draws one row of the tier list, with the fees on the right. Only the current tier gets an
 * animated gradient behind its texts, and it names itself as current instead of showing its
 * minimum volume. The animation lives in a component of its own, so the other rows start none.
 */
import {
  FontWeight,
  Text,
  TextColor,
  TextVariant,
  useReducedMotion,
  useTailwind,
  useThemeColors,
} from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import type { VipTier } from '@nembra/rewards-controller';
import { useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { strings } from '~/locales/i18n';
import { formatCompactUsd } from '../utils/formatUtils';

/**
 * The time for one direction; fading out and back takes twice as long, 4800 ms.
 */
const BREATH_MS = 2400;

/** Shows a VIP tier: its minimum volume, and its lower fees. */
export function VipTierRow({ tier: { tier, status, minVolumeUsd, perpsFeeBips, swapFeeBips } }: { tier: VipTier }) {
  const tw = useTailwind();
  const isCurrent = status === 'current';
  // The row is one element for screen readers, which hear "selected" for the current tier. The
  // gradient comes before the texts so that it is painted beneath them, and the hidden overflow
  // clips it to the rounded corners.
  return (
    <View
      accessible
      accessibilityState={{ selected: isCurrent }}
      style={tw('overflow-hidden rounded-xl px-4 py-3')}
      testID={`rewards-vip-tier-${tier}`}
    >
      {isCurrent ? <CurrentTierGradient /> : null}
      <View style={tw('flex-row items-center justify-between gap-4')}>
        <View style={tw('shrink')}>
          <Text fontWeight={FontWeight.Medium}>{strings('rewards.vip.badge_label', { tier: `${tier}` })}</Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {isCurrent
              ? strings('rewards.vip.tiers.current')
              : strings('rewards.vip.tiers.from', { volume: formatCompactUsd(minVolumeUsd) })}
          </Text>
        </View>
        <View style={tw('items-end')}>
          <Text variant={TextVariant.BodySm}>
            {strings('rewards.vip.tiers.perps_fee', { percent: toPercent(perpsFeeBips) })}
          </Text>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings('rewards.vip.tiers.swap_fee', { percent: toPercent(swapFeeBips) })}
          </Text>
        </View>
      </View>
    </View>
  );
}

/**
 * A hundred bips are one percent: 4.5 bips become 0.045. Three decimals are needed to keep the
 * tenth of a bip.
 */
export const toPercent = (bips: number): string => formatPercent(bips / 100, { maximumFractionDigits: 3 });

function CurrentTierGradient() {
  const colors = useThemeColors();
  const isStill = useReducedMotion();
  // Unique to each instance, since the rectangle finds its gradient by this id.
  const id = useId();
  const currentTierGradientOpacity = useSharedValue(1);
  useEffect(() => {
    // Repeats without end, and reverses each time, so the opacity glides between 1 and 0.45
    // without a jump. With reduced motion it is simply set to 1.
    currentTierGradientOpacity.value = isStill ? 1 : withRepeat(withTiming(0.45, { duration: BREATH_MS }), -1, true);
    // An endless animation does not stop by itself. This also runs when the motion setting
    // changes, before the new value is set.
    return () => cancelAnimation(currentTierGradientOpacity);
  }, [isStill, currentTierGradientOpacity]);
  const style = useAnimatedStyle(() => ({ opacity: currentTierGradientOpacity.value }), []);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, style]} aria-hidden>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="1" y2="0">
            <Stop offset="0" stopColor={colors['primary-default']} stopOpacity={0.35} />
            <Stop offset="1" stopColor={colors['primary-default']} stopOpacity={0.08} />
          </LinearGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id})`} />
      </Svg>
    </Animated.View>
  );
}
