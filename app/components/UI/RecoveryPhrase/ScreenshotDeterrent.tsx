import { useEffect, useId } from 'react';
import { screenCapture } from '~/platform/screen-capture';
import { AppLogger } from '~/util/logger';

/**
 * Forbids screenshots and recordings for as long as it is mounted. Focus would not do: a screen stays in sight behind a
 * sheet, and while it slides away.
 */
export function ScreenshotDeterrent() {
  const owner = useId();
  useEffect(() => {
    screenCapture.forbid(owner).catch((error) => AppLogger.error(error, 'Screen capture could not be forbidden'));
    return () => {
      screenCapture.allow(owner).catch((error) => AppLogger.error(error, 'Screen capture could not be allowed'));
    };
  }, [owner]);
  return null;
}
