import { useEffect, useState } from 'react';

const LONGEST_WAIT_MS = 250;

/** The tabs whose content is mounted. A tab joins once the press that chose it has been drawn, and then stays. */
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
