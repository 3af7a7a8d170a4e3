/*
 * Switches the app between portrait only and free rotation, and remembers which of the two was
 * last applied.
 */
import { screenOrientation } from '~/platform/screen-orientation';
import { AppLogger } from '~/util/logger';

export const PERPS_CHART_FULLSCREEN = 'PerpsChartFullscreenModal';
export const LANDSCAPE_ALLOWED_SCREENS = [PERPS_CHART_FULLSCREEN] as const;

/**
 * Starts as false, and changes only after the platform call has succeeded. A failed call therefore
 * leaves the last state that was really reached.
 */
let isLocked = false;

/** Neither change ever fails: a screen that does not turn can still be used. */
export const ScreenOrientationService = {
  isLockedToPortrait: (): boolean => isLocked,

  async lockToPortrait(): Promise<void> {
    try {
      await screenOrientation.lockToPortrait();
      isLocked = true;
    } catch (error) {
      AppLogger.log('ScreenOrientationService: Failed to lock to portrait', error);
    }
  },

  async allowLandscape(): Promise<void> {
    try {
      await screenOrientation.unlock();
      isLocked = false;
    } catch (error) {
      AppLogger.log('ScreenOrientationService: Failed to allow landscape', error);
    }
  },
};
