/*
 * Fades a bar's title in when the large title of the list below has scrolled out of view, and out
 * again when it returns. The hook owns two shared values, the scroll offset and the bottom edge of
 * the large title, which its two handlers write. The bar compares them in an animated style, so
 * scrolling needs no React render.
 */
import { useMemo } from 'react';
import type { ViewProps } from 'react-native';
import Animated, {
  type DerivedValue,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { AnimationDuration } from '../../tokens/AnimationDuration';
import { useOneLine } from '../../useTextScale';
import { BoxAlignItems } from '../Box/types';
import { HeaderStandard, type HeaderStandardProps } from './HeaderStandard';
import { HeaderStandardCenterColumn } from './HeaderStandardCenterColumn';

/**
 * Connects a header to a list: pass `onScroll` to an animated list and `onTitleLayout` to the title that scrolls
 * away.
 */
export function useHeaderStandardAnimated() {
  const scrollY = useSharedValue(0);
  // Infinity keeps the bar's title hidden until the large title has been measured. With 0, the
  // first comparison, 0 >= 0, would show both titles at once.
  const titleBottom = useSharedValue(Number.POSITIVE_INFINITY);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  }, []);
  // Keeps the returned object and `onTitleLayout` the same between renders, so they don't cause
  // updates in components that receive them.
  return useMemo(
    () => ({
      scrollY,
      titleBottom,
      onScroll,
      onTitleLayout: (({ nativeEvent: { layout } }) => {
        // `layout.y` is relative to the title's parent, so the sum matches the scroll offset only
        // if that parent starts at the top of the list's content. A title at 16 with a height of
        // 40 gives 56, and the bar's title appears from an offset of 56.
        titleBottom.value = layout.y + layout.height;
      }) satisfies ViewProps['onLayout'],
    }),
    [scrollY, titleBottom, onScroll],
  );
}

export type HeaderStandardAnimatedProps = Omit<HeaderStandardProps, 'children'> & {
  scrollY: DerivedValue<number>;
  titleBottom: DerivedValue<number>;
};

/** A bar whose title appears once the large title below it has scrolled away. */
export function HeaderStandardAnimated({
  scrollY,
  titleBottom,
  title,
  titleProps,
  subtitle,
  subtitleProps,
  ...props
}: HeaderStandardAnimatedProps) {
  // The empty dependency list means that the shared values of the first render stay in use, so
  // pass the same two for as long as the bar is mounted.
  const shown = useAnimatedStyle(() => {
    const isAway = scrollY.value >= titleBottom.value;
    return { opacity: withTiming(isAway ? 1 : 0, { duration: AnimationDuration.Fast }) };
  }, []);
  const numberOfLines = useOneLine();
  // The title goes in as `children`, which replaces the standard column, because the fade needs a
  // view around it. At opacity 0 the view still takes up its space, so the bar's buttons don't
  // move.
  return (
    <HeaderStandard {...props}>
      <Animated.View style={[{ flex: 1 }, shown]}>
        <HeaderStandardCenterColumn
          title={title}
          titleProps={{ numberOfLines, ...titleProps }}
          subtitle={subtitle}
          subtitleProps={{ numberOfLines, ...subtitleProps }}
          alignItems={BoxAlignItems.Start}
        />
      </Animated.View>
    </HeaderStandard>
  );
}
