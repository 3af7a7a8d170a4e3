import { AnimationDuration } from '../../tokens/AnimationDuration';

export const DEFAULT_BOTTOMSHEETDIALOG_DISPLAY_DURATION = AnimationDuration.Fast;
/** In points per second. A faster release opens or closes the sheet by its direction alone. */
export const DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION = AnimationDuration.Regularly;
/** The part of the closed offset beyond which a slow release closes the sheet. */
export const DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD = 0.6;
export const DEFAULT_OVERLAY_ANIMATION_DURATION = AnimationDuration.Fast;
