import { useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { swipeStep } from './swipeStep';

type TabSwipeProps = {
  /** Called with 1 for the next tab, and with -1 for the previous one. */
  onStep: (step: number) => void;
  children: ReactNode;
  twClassName?: string;
  testID?: string;
};

/** The place of the tabs' content, on which a swipe leads to the neighbouring tab. */
export function TabSwipe({ onStep, children, twClassName, testID }: TabSwipeProps) {
  const tw = useTailwind();
  const swipe = Gesture.Pan()
    // Ignore vertical gestures, so that a list inside can scroll.
    .activeOffsetX([-16, 16])
    .failOffsetY([-16, 16])
    .onEnd((event) => {
      const step = swipeStep(event);
      if (step !== 0) scheduleOnRN(onStep, step);
    });
  return (
    <GestureDetector gesture={swipe} touchAction="pan-y">
      <View style={tw('flex-1', twClassName)} testID={testID}>
        {children}
      </View>
    </GestureDetector>
  );
}
