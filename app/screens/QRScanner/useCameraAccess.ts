import { useCallback, useEffect, useState } from 'react';
import { appState } from '~/platform/app-state';
import { type CameraAccess, camera } from '~/platform/camera';
import { AppLogger } from '~/util/logger';

export type CameraStatus = CameraAccess | 'asking' | 'failed';

/** Asks for the camera permission once, and notices when the user grants it in the phone's settings. */
export function useCameraAccess() {
  const [status, setStatus] = useState<CameraStatus>('asking');

  const fail = useCallback((error: unknown) => {
    AppLogger.error(error, 'The camera could not be started');
    setStatus('failed');
  }, []);
  const request = useCallback(() => void camera.requestAccess().then(setStatus, fail), [fail]);

  useEffect(request, [request]);
  useEffect(() => {
    if (status !== 'denied' && status !== 'blocked') return;
    // Only read the status here: the permission prompt itself sends the app to the background, so asking again would
    // loop.
    return appState.subscribe((phase) => {
      if (phase === 'active') camera.getAccess().then(setStatus, fail);
    });
  }, [status, fail]);

  return { status, request, fail };
}
