import { useEffect, useId } from 'react';
import { appState } from '~/platform/app-state';
import { screenCapture } from '~/platform/screen-capture';
import { AppLogger } from '~/util/logger';

/**
 * Forbids screenshots and recordings while it is mounted. Focus is not enough: a screen stays visible behind a sheet,
 * and during its closing animation.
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
 * Runs the action once the app is in the foreground. An app in the background does not redraw: a secret that was just
 * removed is still visible when the system takes its picture for the list of recent apps.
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
