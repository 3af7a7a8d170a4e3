import { useCallback, useEffect, useState } from 'react';
import { appState } from '~/platform/app-state';
import { type CameraAccess, camera } from '~/platform/camera';
import { AppLogger } from '~/util/logger';

export type CameraStatus = CameraAccess | 'asking' | 'failed';

/** Asks for the camera once, and notices when the user has allowed it in the phone's settings meanwhile. */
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
    // The phone's own question also takes the app out of the front: asking again here would never end.
    return appState.subscribe((phase) => {
      if (phase === 'active') camera.getAccess().then(setStatus, fail);
    });
  }, [status, fail]);

  return { status, request, fail };
}
