import { useIsTextEnlarged } from '@nembra/design-system';
import { useRef, useState } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** The last line may be below the edge by its own margin. */
const MARGIN = 24;
/** The share of the screen to scroll by. Some lines stay visible for orientation. */
const PAGE = 0.8;

/**
 * Enlarged text can push the recipient and the fee off the screen, so the main button first scrolls through the request
 * before it confirms.
 */
export function useReadToEnd() {
  const isEnlarged = useIsTextEnlarged();
  const scrollRef = useRef<ScrollView>(null);
  const place = useRef({ window: 0, content: 0, offset: 0 });
  const [isEndInSight, setIsEndInSight] = useState(true);
  // After reaching the end once, the user need not scroll again when a row grows.
  const [hasReachedEnd, setHasReachedEnd] = useState(false);

  const note = (change: Partial<typeof place.current>) => {
    Object.assign(place.current, change);
    const { window, content, offset } = place.current;
    if (window === 0 || content === 0) return;
    const isAtEnd = offset + window >= content - MARGIN;
    setIsEndInSight(isAtEnd);
    if (isAtEnd && offset > 0) setHasReachedEnd(true);
  };
  const scrollProps: ScrollViewProps = {
    onContentSizeChange: (_width, content) => note({ content }),
    onLayout: ({ nativeEvent }) => note({ window: nativeEvent.layout.height }),
    onScroll: ({ nativeEvent }) => note({ offset: nativeEvent.contentOffset.y }),
    // Android drops scroll events that follow too fast, even the last one, unless this is below 17.
    scrollEventThrottle: 16,
  };
  const readOn = () => {
    const { window, content, offset } = place.current;
    const y = Math.min(offset + window * PAGE, content - window);
    scrollRef.current?.scrollTo({ y, animated: true });
    // Needed for phones that do not report the scrolling.
    note({ offset: y });
  };
  return { scrollRef, scrollProps, readOn: isEnlarged && !isEndInSight && !hasReachedEnd ? readOn : undefined };
}
