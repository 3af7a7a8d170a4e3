/*
 * Wraps the home's sections in a scroll view with pull to refresh, and gives them a context with
 * the visit, the viewport and a way to follow scrolling. Scroll events bypass React state and go
 * straight to the subscribed listeners, so scrolling does not render the sections. What they
 * report as viewed is collected per visit.
 */
import { useTailwind, useThemeColors } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useCallback, useMemo, useRef, useState } from 'react';
import { RefreshControl, ScrollView, View } from 'react-native';
import { type HomepageScroll, HomepageScrollContext } from './HomepageScrollContext';
import { useHomepageEntryPoint } from './useHomepageEntryPoint';

/** Stays the same until the app is closed. */
export const HOMEPAGE_APP_SESSION_ID = crypto.randomUUID();

/**
 * One event per 200 ms is at most five a second. The end of a momentum scroll notifies the
 * sections as well, so they also learn the resting position.
 */
const SCROLL_THROTTLE_MS = 200;

export type HomepageScrollViewProps = {
  children: ReactNode;
  /**
   * The spinner follows this value, so the parent has to set it during a refresh and clear it
   * afterwards.
   */
  isRefreshing: boolean;
  onRefresh: () => void;
  testID?: string;
};

/** The home's scroll view. It gives its sections the visit's data and their scroll position. */
export function HomepageScrollView({ children, isRefreshing, onRefresh, testID }: HomepageScrollViewProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const visit = useHomepageEntryPoint(useNavigation());
  const container = useRef<View>(null);
  // Both stay 0 until the first layout has been measured.
  const [viewport, setViewport] = useState({ viewportHeight: 0, containerScreenY: 0 });
  // The set is changed in place and never replaced, so subscribing causes no render.
  const [listeners] = useState(() => new Set<() => void>());
  // A new visit object starts an empty map. The hook must therefore return the same object for the
  // whole visit, or the sections seen so far would be forgotten.
  const record = useMemo(() => ({ ...visit, depths: new Map<string, number>() }), [visit]);

  const context = useMemo((): HomepageScroll => {
    const { depths, entryPoint, visitId } = record;
    return {
      ...viewport,
      entryPoint,
      visitId,
      appSessionId: HOMEPAGE_APP_SESSION_ID,
      subscribeToScroll(listener) {
        listeners.add(listener);
        return () => listeners.delete(listener);
      },
      // Keyed by name, so a section that is seen twice counts once.
      notifySectionViewed: (name, index) => depths.set(name, index),
      getViewedSectionCount: () => depths.size,
      // The -1 covers an empty map, for which Math.max alone would give -Infinity. Sections seen
      // at 0 and 3 give a depth of 3, but a count of 2.
      getVisitMaxDepth: () => Math.max(-1, ...depths.values()),
    };
  }, [record, viewport, listeners]);

  const tellSections = useCallback(() => {
    // A Set allows removal while it is iterated, so a listener may unsubscribe during its own
    // call.
    for (const listener of listeners) listener();
  }, [listeners]);

  // Measures the outer view, whose position does not change as the content scrolls. Setting
  // collapsable to false keeps Android from removing that view, which would leave nothing to
  // measure.
  const measure = () =>
    container.current?.measureInWindow((_x, containerScreenY, _width, viewportHeight) =>
      setViewport({ containerScreenY, viewportHeight }),
    );

  return (
    <HomepageScrollContext value={context}>
      <View ref={container} collapsable={false} onLayout={measure} style={tw('flex-1')}>
        <ScrollView
          testID={testID}
          contentContainerStyle={tw('gap-7 px-6 pb-8')}
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={SCROLL_THROTTLE_MS}
          onScroll={tellSections}
          onMomentumScrollEnd={tellSections}
          onContentSizeChange={tellSections}
          refreshControl={
            <RefreshControl
              refreshing={isRefreshing}
              onRefresh={onRefresh}
              colors={[colors['primary-default'] ?? '']}
              progressBackgroundColor={colors['background-section']}
            />
          }
        >
          {children}
        </ScrollView>
      </View>
    </HomepageScrollContext>
  );
}
