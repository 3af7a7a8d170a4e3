import { Gesture, GestureDetector, ScrollView } from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** Loads the animation libraries ahead of time, so that the first sheet opens without a delay. */
export function prepareSheets(): void {
  // A library is evaluated when one of its exports is first read.
  void [Animated.View, Easing, useAnimatedStyle, useSharedValue, withTiming, scheduleOnRN];
  void [Gesture.Pan, GestureDetector, ScrollView];
}
