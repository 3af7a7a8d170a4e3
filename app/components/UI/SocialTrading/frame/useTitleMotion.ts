import { useEffect } from 'react';
import {
  type ScrollHandlerProcessed,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';

/** What a page of the tabs needs to scroll below their title. */
export type PageProps = {
  onScroll: ScrollHandlerProcessed;
  /** The room that title and tabs take at rest. */
  topInset: number;
};

function usePageOffset() {
  const offset = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    offset.value = event.contentOffset.y;
  }, []);
  return { offset, onScroll };
}

/** The large title leaves as far as the page in sight is scrolled. All of it happens without a script's help. */
export function useTitleMotion(isFeedActive: boolean) {
  const leaderboard = usePageOffset();
  const feed = usePageOffset();
  const titleHeight = useSharedValue(0);
  const isFeed = useSharedValue(isFeedActive);
  useEffect(() => {
    isFeed.value = isFeedActive;
  }, [isFeed, isFeedActive]);
  const activeOffset = useDerivedValue(() => (isFeed.value ? feed.offset.value : leaderboard.offset.value), []);
  // Nothing moves before the title is measured.
  const titleBottom = useDerivedValue(() => (titleHeight.value > 0 ? titleHeight.value : Number.POSITIVE_INFINITY), []);
  const movedStyle = useAnimatedStyle(
    () => ({ transform: [{ translateY: -Math.min(Math.max(activeOffset.value, 0), titleHeight.value) }] }),
    [],
  );
  return {
    activeOffset,
    titleBottom,
    movedStyle,
    onLeaderboardScroll: leaderboard.onScroll,
    onFeedScroll: feed.onScroll,
    setTitleHeight: (height: number) => {
      titleHeight.value = height;
    },
  };
}
