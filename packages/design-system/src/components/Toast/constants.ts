/** Milliseconds that a toast stays after its entry. */
export const TOAST_VISIBILITY_DURATION = 2750;
export const TOAST_SPRING_CONFIG = { duration: 500, dampingRatio: 0.85 } as const;
/** The part of its height by which a toast must be dragged up to be dismissed on release. */
export const TOAST_DISMISS_DISTANCE_THRESHOLD = 0.35;
/** The minimum distance for that, in points. */
export const TOAST_DISMISS_MIN_DISTANCE = 24;
/** The upward speed, in points per second, that dismisses a toast at any distance. */
export const TOAST_DISMISS_VELOCITY_THRESHOLD = 800;
export const TOAST_SWIPE_ACTIVE_OFFSET_Y = -8;
export const TOAST_SWIPE_FAIL_OFFSET_X = 20;
/** The space between the phone's status bar and the toast. */
export const TOAST_TOP_PADDING = 8;
/** Milliseconds between a replaced toast and the next one. */
export const TOAST_REPLACE_DELAY = 100;
