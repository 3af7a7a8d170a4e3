/** Milliseconds that a toast stays after its entry has finished. */
export const TOAST_VISIBILITY_DURATION = 2750;
export const TOAST_SPRING_CONFIG = { duration: 500, dampingRatio: 0.85 } as const;
/** Upward travel, as a part of the toast's height, that dismisses on release. */
export const TOAST_DISMISS_DISTANCE_THRESHOLD = 0.35;
/** The least such travel, in points. */
export const TOAST_DISMISS_MIN_DISTANCE = 24;
/** Upward speed, in points per second, that dismisses whatever the travel. */
export const TOAST_DISMISS_VELOCITY_THRESHOLD = 800;
export const TOAST_SWIPE_ACTIVE_OFFSET_Y = -8;
export const TOAST_SWIPE_FAIL_OFFSET_X = 20;
/** Between the phone's status line and the toast. */
export const TOAST_TOP_PADDING = 8;
/** Milliseconds between a toast that is replaced and the next. */
export const TOAST_REPLACE_DELAY = 100;
