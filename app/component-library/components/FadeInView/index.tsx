/*
 * Fades its children in by running the opacity from 0 to 1, by default over 200 milliseconds.
 */
import { useTimedValue } from '@nembra/design-system';
import { Animated, type ViewProps } from 'react-native';

export type FadeInViewProps = ViewProps & {
  /** Milliseconds. */
  fadeDuration?: number;
};

export function FadeInView({ fadeDuration = 200, style, ...props }: FadeInViewProps) {
  // Applied after `style`, so an opacity set by the caller has no effect.
  const opacity = useTimedValue(1, { from: 0, durationMs: fadeDuration });
  return <Animated.View {...props} style={[style, { opacity }]} />;
}
