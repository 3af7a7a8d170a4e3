import { useCallback, useMemo } from 'react';
import { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';

export const PREDICT_HEADER_STACKED_TEST_IDS = {
  HEADER: 'predict-header-stacked',
  COMPACT_TITLE: 'predict-header-stacked-compact-title',
} as const;

/** Connects the header to the scrolled list: the title appears in the header once it has scrolled out of the list. */
export function usePredictStackedHeader() {
  const scrollY = useSharedValue(0);
  const titleSectionHeight = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  }, []);
  const setTitleSectionHeight = useCallback(
    (height: number) => {
      titleSectionHeight.value = height;
    },
    [titleSectionHeight],
  );
  return useMemo(
    () => ({ scrollY, titleSectionHeight, onScroll, setTitleSectionHeight }),
    [scrollY, titleSectionHeight, onScroll, setTitleSectionHeight],
  );
}
