import { useCallback, useEffect, useState } from 'react';
import type { RefreshSignal } from '~/components/UI/Trending';

const SHOWN_MS = 1_000;

/** Pull-to-refresh of a tab. Its spinner shows for one second, whether or not the feeds have answered. */
export function useExploreRefresh(): { refresh: RefreshSignal; refreshing: boolean; onRefresh: () => void } {
  const [refresh, setRefresh] = useState<RefreshSignal>({ trigger: 0, silentRefresh: true });
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = useCallback(() => {
    setRefreshing(true);
    setRefresh(({ trigger }) => ({ trigger: trigger + 1, silentRefresh: true }));
  }, []);
  useEffect(() => {
    if (!refreshing) return;
    const timer = setTimeout(() => setRefreshing(false), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [refreshing]);
  return { refresh, refreshing, onRefresh };
}
