import { useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';

/** A drag that starts this near to the left edge is the way back. */
const BACK_SWIPE_STRIP = 15;
const HOLD_MS = 120;

/**
 * Tells how far from a chart's left edge a finger is, and nothing once it is lifted. One that rests or moves along the
 * line reads it; one that moves up or down scrolls the page. Give it the same function at each drawing.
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
