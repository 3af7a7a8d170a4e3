import { useCallback, useRef, useState } from 'react';
import { AppLogger } from '~/util/logger';

/** The state of a pull-to-refresh. Another pull while a refresh is running is ignored. */
export function useRefresh(work: () => Promise<unknown>): { isRefreshing: boolean; refresh: () => Promise<void> } {
  const [isRefreshing, setRefreshing] = useState(false);
  const isRunning = useRef(false);
  const refresh = useCallback(async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    setRefreshing(true);
    await work().catch((error) => AppLogger.error(error, 'Failed to refresh a screen'));
    isRunning.current = false;
    setRefreshing(false);
  }, [work]);
  return { isRefreshing, refresh };
}
