import { useEffect } from 'react';
import {
  type ScrollHandlerProcessed,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';

/** The props that a tab needs to scroll below the title. */
export type PageProps = {
  onScroll: ScrollHandlerProcessed;
  /** The height of the title and the tabs before scrolling. */
  topInset: number;
};

function usePageOffset() {
  const offset = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    offset.value = event.contentOffset.y;
  }, []);
  return { offset, onScroll };
}

/** Moves the large title up as the visible tab scrolls. Runs entirely on the UI thread. */
export function useTitleMotion(isFeedActive: boolean) {
  const leaderboard = usePageOffset();
  const feed = usePageOffset();
  const titleHeight = useSharedValue(0);
  const isFeed = useSharedValue(isFeedActive);
  useEffect(() => {
    isFeed.value = isFeedActive;
  }, [isFeed, isFeedActive]);
  const activeOffset = useDerivedValue(() => (isFeed.value ? feed.offset.value : leaderboard.offset.value), []);
  // Until the title is measured, nothing moves.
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
