import { useCallback, useState } from 'react';

/** The seconds from mounting to the first call of `setLoadingComplete`. */
export function useLoadingTime(): { loadingTime?: number; setLoadingComplete: () => void } {
  const [startedAt] = useState(Date.now);
  const [loadingTime, setLoadingTime] = useState<number>();
  const setLoadingComplete = useCallback(() => {
    const seconds = (Date.now() - startedAt) / 1000;
    setLoadingTime((earlier) => earlier ?? seconds);
  }, [startedAt]);
  return { loadingTime, setLoadingComplete };
}
