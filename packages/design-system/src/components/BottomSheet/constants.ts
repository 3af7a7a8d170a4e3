import { AnimationDuration } from '../../tokens/AnimationDuration';

export const DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION = AnimationDuration.Fast;
/** A release faster than this many points per second decides by its direction alone. */
export const DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION = AnimationDuration.Regularly;
/** The part of the closed offset past which a slow release closes. */
export const DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD = 0.6;
export const DEFAULT_OVERLAY_ANIMATION_DURATION = AnimationDuration.Fast;
