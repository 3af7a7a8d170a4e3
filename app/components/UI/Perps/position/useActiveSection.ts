import { useEffect, useEffectEvent, useRef } from 'react';
import type { ScrollView, ScrollViewProps, View } from 'react-native';

/** The space between a section and the screen's edge. */
const ROOM = 16;

/** Scrolls the section being edited into view, above the keypad. */
export function useActiveSection(active: string | undefined) {
  const scrollRef = useRef<ScrollView>(null);
  const sectionRef = useRef<View>(null);
  const offset = useRef(0);
  const reveal = useEffectEvent(() => {
    if (!active) return;
    sectionRef.current?.measureInWindow((_x, top, _width, height) =>
      scrollRef.current?.getNativeScrollRef()?.measureInWindow((_left, viewTop, _viewWidth, viewHeight) => {
        const below = top + height - (viewTop + viewHeight - ROOM);
        const above = Math.min(0, top - (viewTop + ROOM));
        const shift = below > 0 ? below : above;
        if (Math.abs(shift) > 1) scrollRef.current?.scrollTo({ y: Math.max(0, offset.current + shift) });
      }),
    );
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: it scrolls when another section is selected.
  useEffect(() => reveal(), [active]);
  const scrollProps = {
    scrollEventThrottle: 16,
    onScroll: ({ nativeEvent }) => {
      offset.current = nativeEvent.contentOffset.y;
    },
    // The keypad makes the scroll view smaller.
    onLayout: () => reveal(),
  } satisfies ScrollViewProps;
  return { scrollRef, sectionRef, scrollProps };
}
