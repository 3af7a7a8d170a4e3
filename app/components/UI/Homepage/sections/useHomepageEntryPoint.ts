import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { type HomepageEntryPoint, HomepageEntryPoints } from './HomepageScrollContext';

type Navigator = { getParent(): Navigator | undefined; getState(): { type: string; index: number } | undefined };

/** Counts the visits to the home, and says how the current one began. */
export function useHomepageEntryPoint(navigation: Navigator): { entryPoint: HomepageEntryPoint; visitId: number } {
  const next = useRef<HomepageEntryPoint>(HomepageEntryPoints.APP_OPENED);
  const [visit, setVisit] = useState({ entryPoint: next.current, visitId: 0 });

  useFocusEffect(
    useCallback(() => {
      const entryPoint = next.current;
      setVisit(({ visitId }) => ({ entryPoint, visitId: visitId + 1 }));
      return () => {
        // The home is the first tab. When another tab is selected, the user left through the tab bar.
        const hasLeftTab = getTabIndex(navigation.getParent()) !== 0;
        next.current = hasLeftTab ? HomepageEntryPoints.HOME_TAB : HomepageEntryPoints.NAVIGATED_BACK;
      };
    }, [navigation]),
  );
  return visit;
}

function getTabIndex(navigator: Navigator | undefined): number {
  if (!navigator) return 0;
  const state = navigator.getState();
  return state?.type === 'tab' ? state.index : getTabIndex(navigator.getParent());
}
