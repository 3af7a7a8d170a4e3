import { useEffect } from 'react';
import { ScreenOrientationService } from './ScreenOrientationService';

/** Lets the app turn while the screen is open, and locks it to portrait again afterwards. */
export function useScreenOrientation({ allowLandscape }: { allowLandscape: boolean }): void {
  useEffect(() => {
    if (!allowLandscape) return;
    const allowed = ScreenOrientationService.allowLandscape();
    // The lock must follow the release even if the screen closes at once, or the whole app would stay free to turn.
    return () => void allowed.then(ScreenOrientationService.lockToPortrait);
  }, [allowLandscape]);
}
