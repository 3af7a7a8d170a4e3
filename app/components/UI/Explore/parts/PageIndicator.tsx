/*
 * Draws one dot per page and stretches the active one; it holds no state and relies on its parent
 * for the position.
 */
import { useTailwind } from '@nembra/design-system';
import { View } from 'react-native';

/** Dots that show which of several pages is visible. */
export function PageIndicator({ count, activeIndex }: { count: number; activeIndex: number }) {
  const tw = useTailwind();
  // With one page or none there is no position to show.
  if (count <= 1) return null;
  // Hidden from screen readers, as the dots are only visual. `activeIndex` counts from zero;
  // outside the range, no dot is stretched.
  return (
    <View aria-hidden style={tw('flex-row justify-center gap-1.5')}>
      {Array.from({ length: count }, (_, index) =>
        index === activeIndex ? (
          <View
            key={`page-${String(index)}`}
            testID="page-indicator-dot-active"
            style={tw('h-1.5 w-4 rounded-full bg-icon-default')}
          />
        ) : (
          <View
            key={`page-${String(index)}`}
            testID="page-indicator-dot"
            style={tw('h-1.5 w-1.5 rounded-full bg-muted')}
          />
        ),
      )}
    </View>
  );
}
