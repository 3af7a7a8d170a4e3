import {
  DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD,
  DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION,
} from './constants';

/** Where a sheet goes when the finger lets go of it. */
export function releaseTarget({
  position,
  velocity,
  top,
  bottom,
}: {
  /** Where the finger has taken it, also beyond the ends. */
  position: number;
  velocity: number;
  top: number;
  bottom: number;
}): number {
  'worklet';
  if (Math.abs(velocity) > DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION) return velocity > 0 ? bottom : top;
  return position > bottom * DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD ? bottom : top;
}
