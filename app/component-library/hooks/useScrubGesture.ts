import { useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';

/** In points: a drag that starts this close to the left edge is the system's back gesture. */
const BACK_SWIPE_STRIP = 15;
const HOLD_MS = 120;

/**
 * Calls `onMove` with the finger's distance from a chart's left edge, and with undefined when it is lifted. A finger
 * that rests or moves sideways reads the chart; one that moves up or down scrolls the page. `onMove` must be the same
 * function at every render.
 */
export function useScrubGesture(onMove: (x: number | undefined) => void) {
  return useMemo(() => {
    const follow = ({ x }: { x: number }) => onMove(x);
    const pan = () =>
      Gesture.Pan()
        .runOnJS(true)
        .hitSlop({ left: -BACK_SWIPE_STRIP })
        .onStart(follow)
        .onUpdate(follow)
        .onEnd(() => onMove(undefined));
    return Gesture.Race(pan().activeOffsetX([-4, 4]).failOffsetY([-12, 12]), pan().activateAfterLongPress(HOLD_MS));
  }, [onMove]);
}
