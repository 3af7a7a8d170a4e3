import { AnimationDuration } from '@nembra/design-system';
import { useMemo, useRef, useState } from 'react';
import {
  useAnimatedReaction,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { findCurrentSection } from './findCurrentSection';

export const COMPACT_TITLE_ENTER_OFFSET_PX = 12;

/** All positions that follow the scrolling, on the UI thread. Only the change of the header reaches JavaScript. */
export function usePositionScroll() {
  const scrollYShared = useSharedValue(0);
  const titleSectionHeightSv = useSharedValue(0);
  const listHeaderHeightSv = useSharedValue(0);
  const chartBlockHeightSv = useSharedValue(0);
  const sectionOffsetsSv = useSharedValue<number[]>([]);
  const measuredOffsets = useRef<number[]>([]);
  const compactTokenProgress = useSharedValue(0);
  const [isTokenHeaderActive, setIsTokenHeaderActive] = useState(false);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollYShared.value = event.contentOffset.y;
  }, []);

  const isTitleAway = useDerivedValue(
    () => titleSectionHeightSv.value > 0 && scrollYShared.value >= titleSectionHeightSv.value,
    [],
  );
  useAnimatedReaction(
    () => isTitleAway.value,
    (isAway, wasAway) => {
      if (isAway === (wasAway ?? false)) return;
      compactTokenProgress.value = withTiming(isAway ? 1 : 0, { duration: AnimationDuration.Fast });
    },
    [],
  );
  useAnimatedReaction(
    () => compactTokenProgress.value >= 0.5,
    (isActive, wasActive) => {
      if (isActive !== (wasActive ?? false)) scheduleOnRN(setIsTokenHeaderActive, isActive);
    },
    [],
  );

  const overlayStyle = useAnimatedStyle(() => {
    const height = titleSectionHeightSv.value;
    return { transform: [{ translateY: height - Math.min(Math.max(scrollYShared.value, 0), height) }] };
  }, []);
  const currentSection = useDerivedValue(
    () =>
      findCurrentSection({
        scrollY: scrollYShared.value,
        chartBlockHeight: chartBlockHeightSv.value,
        listHeaderHeight: listHeaderHeightSv.value,
        offsets: sectionOffsetsSv.value,
      }),
    [],
  );

  return useMemo(
    () => ({
      onScroll,
      overlayStyle,
      currentSection,
      compactTokenProgress,
      isTokenHeaderActive,
      setTitleSectionHeight: (height: number) => {
        titleSectionHeightSv.value = height;
      },
      setListHeaderHeight: (height: number) => {
        listHeaderHeightSv.value = height;
      },
      setChartBlockHeight: (height: number) => {
        chartBlockHeightSv.value = height;
      },
      setSectionOffset: (index: number, offset: number) => {
        // A value just written to a shared value cannot be read back at once, so a ref holds a copy.
        measuredOffsets.current[index] = offset;
        sectionOffsetsSv.value = [...measuredOffsets.current];
      },
    }),
    [
      onScroll,
      overlayStyle,
      currentSection,
      compactTokenProgress,
      isTokenHeaderActive,
      titleSectionHeightSv,
      listHeaderHeightSv,
      chartBlockHeightSv,
      sectionOffsetsSv,
    ],
  );
}
