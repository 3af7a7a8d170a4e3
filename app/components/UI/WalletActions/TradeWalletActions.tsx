/*
 * Shows the trade actions in a panel above a dimmed backdrop, with a hole where the opening button
 * lies. The route params give the hole's centre and diameter, which also place the panel. Two
 * shared values animate backdrop and panel, first to 1 on mounting and then to 0 on closing. Every
 * way out goes through `close`, which leaves the screen only when the animation is done and then
 * runs the chosen action.
 */
import { AnimationDuration, useReducedMotion, useTailwind, useThemeColors, useWayOut } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';
import { ActionRows } from './ActionRows';
import { openAction } from './actions';
import { OverlayWithHole } from './OverlayWithHole';
import { TradeWalletActionsTestIds as ids } from './testIds';

const RISE = 50;
const GAP = 16;

export type Hole = { circleX: number; circleY: number; circleSize: number };

/** A menu of all ways to trade, above the button that opened it, which stays visible. */
export function TradeWalletActions() {
  const tw = useTailwind();
  const colors = useThemeColors();
  const isStill = useReducedMotion();
  const { goBack } = useNavigation();
  const { width, height } = useWindowDimensions();
  const { circleX, circleY, circleSize } = useParams<Hole>();
  const backdropOpacity = useSharedValue(0);
  const sheetProgress = useSharedValue(0);
  // A ref and not state, because a second press must see the change at once, before any render.
  const isClosing = useRef(false);

  const move = useCallback(
    (aim: 0 | 1, callback?: () => void) => {
      const timing = { duration: isStill ? 0 : AnimationDuration.Regularly };
      backdropOpacity.value = withTiming(aim, timing);
      // Only this animation carries the callback, so it runs once. An interrupted animation
      // doesn't run it. The completion handler runs on the UI thread, hence scheduleOnRN to get
      // back to the JavaScript thread.
      sheetProgress.value = withTiming(aim, timing, (hasFinished) => {
        if (hasFinished && callback) scheduleOnRN(callback);
      });
    },
    [isStill, backdropOpacity, sheetProgress],
  );
  useEffect(() => move(1), [move]);
  // Later calls do nothing, so a double press can't go back twice. goBack comes before `then`, so
  // the action opens after this screen has been left. Handlers wrap the call in an arrow function
  // to keep their event from being taken for `then`.
  const close = (then?: () => void) => {
    if (isClosing.current) return;
    isClosing.current = true;
    move(0, () => {
      goBack();
      then?.();
    });
  };
  useWayOut({ isOpen: true, onLeave: () => close() });

  const backdrop = useAnimatedStyle(() => ({ opacity: backdropOpacity.value }));
  // Starts RISE points lower and invisible, and ends in place and opaque.
  const panel = useAnimatedStyle(() => ({
    opacity: sheetProgress.value,
    transform: [{ translateY: (1 - sheetProgress.value) * RISE }],
  }));
  // The order of the children matters: the Pressable covers the whole backdrop, hole included, and
  // the panel comes last so that its rows get their own presses. In a window 915 high, a circle at
  // y 880 with diameter 60 puts the panel's bottom at 915 - 880 + 30 + 16 = 81, which is 16 above
  // the circle.
  return (
    <View style={tw('flex-1')} testID={ids.CONTAINER}>
      <Animated.View style={[StyleSheet.absoluteFill, backdrop]}>
        <OverlayWithHole
          width={width}
          height={height}
          circleX={circleX}
          circleY={circleY}
          circleSize={circleSize}
          fill={colors['overlay-default']}
        />
      </Animated.View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={strings('controls.close')}
        onPress={() => close()}
        style={StyleSheet.absoluteFill}
        testID={ids.BACKDROP}
      />
      <Animated.View
        style={[
          tw('absolute left-4 right-4 rounded-3xl bg-default px-4 py-2'),
          { bottom: height - circleY + circleSize / 2 + GAP },
          panel,
        ]}
      >
        <ActionRows areTrades onPress={(action) => close(() => openAction(action))} />
      </Animated.View>
    </View>
  );
}
