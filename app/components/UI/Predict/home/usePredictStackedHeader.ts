import { useCallback, useMemo } from 'react';
import { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';

export const PREDICT_HEADER_STACKED_TEST_IDS = {
  HEADER: 'predict-header-stacked',
  COMPACT_TITLE: 'predict-header-stacked-compact-title',
} as const;

/** Ties the bar to the list below it: the title moves into the bar once its own place has scrolled away. */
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
