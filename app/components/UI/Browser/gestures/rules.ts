/** In points, except for the share of the screen's width that a swipe must cover. */
export const EDGE_THRESHOLD = 20;
export const SWIPE_THRESHOLD = 0.3;
export const PULL_THRESHOLD = 80;
export const SCROLL_TOP_THRESHOLD = 5;
export const PULL_ACTIVATION_ZONE = 50;
export const PULL_MOVE_ACTIVATION = 10;
export const MOST_PULL = 1.5;

export type GestureType = 'pending_refresh' | 'refresh' | 'back' | 'forward' | null;

type Touch = { x: number; y: number };

// These functions run on the UI thread, which handles the gestures.

/** The gesture that a touch may become, depending on where it begins. */
export function beginGesture({ x, y }: Touch, { width, scrollY }: { width: number; scrollY: number }): GestureType {
  'worklet';
  if (x <= EDGE_THRESHOLD) return 'back';
  if (x >= width - EDGE_THRESHOLD) return 'forward';
  return y <= PULL_ACTIVATION_ZONE && scrollY <= SCROLL_TOP_THRESHOLD ? 'pending_refresh' : null;
}

/** Whether the gesture takes over the touch, leaves it to the page, or cannot be decided yet. */
export function decideTouch(type: GestureType, { x, y }: Touch): 'take' | 'leave' | 'wait' {
  'worklet';
  const sideways = Math.abs(x);
  if (type === 'pending_refresh') {
    if (y > PULL_MOVE_ACTIVATION && y > sideways) return 'take';
    return sideways > PULL_MOVE_ACTIVATION || y < -PULL_MOVE_ACTIVATION ? 'leave' : 'wait';
  }
  if (type === null) return 'leave';
  const inward = type === 'back' ? x : -x;
  if (inward > PULL_MOVE_ACTIVATION && inward > Math.abs(y)) return 'take';
  return Math.abs(y) > PULL_MOVE_ACTIVATION || inward < -PULL_MOVE_ACTIVATION ? 'leave' : 'wait';
}

/** Whether the finger has moved far enough for the gesture to take effect. */
export function isComplete(type: GestureType, { x, y }: Touch, width: number): boolean {
  'worklet';
  if (type === 'refresh') return y >= PULL_THRESHOLD;
  if (type !== 'back' && type !== 'forward') return false;
  return (type === 'back' ? x : -x) >= width * SWIPE_THRESHOLD;
}
