import { useCallback, useRef, useState } from 'react';
import { appUpdates } from '~/platform/app-updates';

export type UpdatePhase = 'checking' | 'downloading';
export type UpdateResult = 'current' | 'downloaded';

/** Checks for an update and downloads it. Calls made while a check is running get the same result. */
export function useUpdateRequest() {
  const [phase, setPhase] = useState<UpdatePhase>();
  const running = useRef<Promise<UpdateResult>>(undefined);

  const checkAndDownload = useCallback((): Promise<UpdateResult> => {
    running.current ??= request(setPhase).finally(() => {
      running.current = undefined;
      setPhase(undefined);
    });
    return running.current;
  }, []);

  return { phase, checkAndDownload };
}

async function request(onPhase: (phase: UpdatePhase) => void): Promise<UpdateResult> {
  onPhase('checking');
  const offer = await appUpdates.check();
  if (!offer.isAvailable && !offer.isRollBackToEmbedded) return 'current';
  onPhase('downloading');
  const { isNew, isRollBackToEmbedded } = await appUpdates.fetch();
  return isNew || isRollBackToEmbedded ? 'downloaded' : 'current';
}
