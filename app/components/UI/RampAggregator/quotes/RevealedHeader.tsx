import { HeaderStandard, HeaderStandardCenterColumn, type HeaderStandardProps } from '@nembra/design-system';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

const SHOWN_AT = 50;

/** A top bar whose title appears when the same heading in the content has scrolled away. */
export function RevealedHeader({
  title,
  scrollY,
  ...props
}: Pick<HeaderStandardProps, 'onBack' | 'backButtonProps' | 'title'> & { scrollY: SharedValue<number> }) {
  const revealed = useAnimatedStyle(() => ({ opacity: scrollY.value / SHOWN_AT }), []);
  return (
    <HeaderStandard {...props}>
      {/* Hidden from screen readers, which find the heading in the content. */}
      <Animated.View aria-hidden style={[{ flex: 1 }, revealed]}>
        <HeaderStandardCenterColumn title={title} titleProps={{ numberOfLines: 1 }} />
      </Animated.View>
    </HeaderStandard>
  );
}
