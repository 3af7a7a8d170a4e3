import { useIsTextEnlarged } from '@nembra/design-system';
import { useRef, useState } from 'react';
import type { ScrollView, ScrollViewProps } from 'react-native';

/** The last line may lie under the edge by its own margin. */
const MARGIN = 24;
/** Some lines stay in sight, so that the eye finds its place again. */
const PAGE = 0.8;

/**
 * Enlarged text pushes the recipient and the fee out of sight. Nobody confirms what they have not seen, so the button
 * first leads through the request.
 */
export function useReadToEnd() {
  const isEnlarged = useIsTextEnlarged();
  const scrollRef = useRef<ScrollView>(null);
  const place = useRef({ window: 0, content: 0, offset: 0 });
  const [isEndInSight, setIsEndInSight] = useState(true);
  // Who has come to the end need not go there again when a row grows.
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
    // Android drops each event that comes sooner after another, also the last one, unless this is below 17.
    scrollEventThrottle: 16,
  };
  const readOn = () => {
    const { window, content, offset } = place.current;
    const y = Math.min(offset + window * PAGE, content - window);
    scrollRef.current?.scrollTo({ y, animated: true });
    // The way on must not end here should the phone tell nothing of the scrolling.
    note({ offset: y });
  };
  return { scrollRef, scrollProps, readOn: isEnlarged && !isEndInSight && !hasReachedEnd ? readOn : undefined };
}
