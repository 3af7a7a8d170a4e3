import { Gesture, GestureDetector, ScrollView } from 'react-native-gesture-handler';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

/** Runs the libraries that move a sheet, for which the first one would else keep the user waiting. */
export function prepareSheets(): void {
  // A library runs when one of its names is first read.
  void [Animated.View, Easing, useAnimatedStyle, useSharedValue, withTiming, scheduleOnRN];
  void [Gesture.Pan, GestureDetector, ScrollView];
}
