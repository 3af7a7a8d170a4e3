import { useEffect } from 'react';
import { ScreenOrientationService } from './ScreenOrientationService';

/** Lets the app turn while a screen wants it, and puts it upright again afterwards. */
export function useScreenOrientation({ allowLandscape }: { allowLandscape: boolean }): void {
  useEffect(() => {
    if (!allowLandscape) return;
    const allowed = ScreenOrientationService.allowLandscape();
    // In this order also when the screen closes at once, or the whole app would stay free to turn.
    return () => void allowed.then(ScreenOrientationService.lockToPortrait);
  }, [allowLandscape]);
}
