import {
  DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD,
  DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION,
} from './constants';

/** The offset to which a released sheet moves. */
export function releaseTarget({
  position,
  velocity,
  top,
  bottom,
}: {
  /** The offset at release, which may lie outside of the range. */
  position: number;
  velocity: number;
  top: number;
  bottom: number;
}): number {
  'worklet';
  if (Math.abs(velocity) > DEFAULT_BOTTOMSHEETDIALOG_SWIPETHRESHOLD_DURATION) return velocity > 0 ? bottom : top;
  return position > bottom * DEFAULT_BOTTOMSHEETDIALOG_DISMISSTHRESHOLD ? bottom : top;
}
