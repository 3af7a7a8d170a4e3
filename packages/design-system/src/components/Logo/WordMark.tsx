import { memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import { useThemeColors } from '../../theme/useThemeColors';
import type { LogoProps } from './Mark';

// One stroke throughout, of the mark's own kind. The letters stand on y = 28; small ones are 17 high.
const LETTERS = [
  'M3 6L12 28L21 6',
  'M25 19.5a8.5 8.5 0 1 0 17 0a8.5 8.5 0 1 0-17 0',
  'M49 28V11M49 18.5c0-4.6 2.6-7.5 7.5-7.5',
  'M62 28V11M62 18.5c0-4.4 2.7-7.5 7-7.5s7 3 7 7.5V28',
  'M83 19.5H100a8.5 8.5 0 1 0-3 6.5',
  'M107 28V4',
].join('');

/** The product's name, drawn. */
export const WordMark = memo(function WordMark({ size = 32, color, accessibilityLabel, testID }: LogoProps) {
  const ink = useThemeColors()['text-default'];
  return (
    <Svg
      width={(size * 110) / 32}
      height={size}
      viewBox="0 0 110 32"
      fill="none"
      testID={testID}
      {...(accessibilityLabel ? { accessible: true, accessibilityLabel } : { 'aria-hidden': true })}
    >
      <Path d={LETTERS} stroke={color ?? ink} strokeWidth={3.6} strokeLinecap="round" strokeLinejoin="round" />
    </Svg>
  );
});
