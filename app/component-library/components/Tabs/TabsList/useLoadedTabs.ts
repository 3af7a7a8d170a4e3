import { useEffect, useState } from 'react';

const LONGEST_WAIT_MS = 250;

/**
 * The tabs whose content is mounted. A tab's content is mounted after the press has rendered, and then stays mounted.
 */
export function useLoadedTabs(activeKey: string | undefined): readonly string[] {
  const [loaded, setLoaded] = useState<readonly string[]>([]);
  useEffect(() => {
    if (activeKey === undefined || loaded.includes(activeKey)) return;
    const load = () => setLoaded([...loaded, activeKey]);
    const idle = requestIdleCallback(load);
    const timer = setTimeout(load, LONGEST_WAIT_MS);
    return () => {
      cancelIdleCallback(idle);
      clearTimeout(timer);
    };
  }, [activeKey, loaded]);
  return loaded;
}
