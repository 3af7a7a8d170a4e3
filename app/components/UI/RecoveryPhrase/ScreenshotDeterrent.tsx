import { useEffect, useId } from 'react';
import { appState } from '~/platform/app-state';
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
    return () =>
      onceInFront(() => {
        screenCapture.allow(owner).catch((error) => AppLogger.error(error, 'Screen capture could not be allowed'));
      });
  }, [owner]);
  return null;
}

/**
 * An app that is left draws nothing new: a secret that it forgets then is still in sight when the system takes a picture
 * of it for the list of apps.
 */
function onceInFront(action: () => void): void {
  if (appState.current() !== 'background') {
    action();
    return;
  }
  const stop = appState.subscribe((phase) => {
    if (phase !== 'active') return;
    stop();
    action();
  });
}
