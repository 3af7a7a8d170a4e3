import {
  TOAST_DISMISS_DISTANCE_THRESHOLD,
  TOAST_DISMISS_MIN_DISTANCE,
  TOAST_DISMISS_VELOCITY_THRESHOLD,
} from './constants';

type Release = { translationY: number; velocityY: number; height: number };

/** Whether a toast of this height was dragged up far or fast enough to be dismissed. */
export function isSwipedAway({ translationY, velocityY, height }: Release): boolean {
  'worklet';
  const distance = Math.max(height * TOAST_DISMISS_DISTANCE_THRESHOLD, TOAST_DISMISS_MIN_DISTANCE);
  return translationY <= -distance || velocityY < -TOAST_DISMISS_VELOCITY_THRESHOLD;
}
