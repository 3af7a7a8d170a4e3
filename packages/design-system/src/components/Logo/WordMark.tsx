import { memo } from 'react';
import Svg, { Path } from 'react-native-svg';
import { useThemeColors } from '../../theme/useThemeColors';
import { describeDrawing } from '../describeDrawing';
import type { LogoProps } from './Mark';

// All letters have one stroke width, like the mark. Their baseline is y = 28; lower-case letters are 17 high.
const LETTERS = [
  'M3 6L12 28L21 6',
  'M25.5 19.5a8.5 8.5 0 1 0 17 0a8.5 8.5 0 1 0-17 0',
  'M50 28V11M50 18.5c0-4.6 2.4-7.5 6.6-7.5',
  'M64 28V11M64 18.5c0-4.4 2.7-7.5 7-7.5s7 3 7 7.5V28',
  'M85 19.5H102a8.5 8.5 0 1 0-3 6.5',
  'M109.5 28V4',
].join('');

/** The product's name as a drawing. */
export const WordMark = memo(function WordMark({ size = 32, color, accessibilityLabel, testID }: LogoProps) {
  const ink = useThemeColors()['text-default'];
  return (
    <Svg
      width={(size * 112) / 32}
      height={size}
      viewBox="0 0 112 32"
      fill="none"
      testID={testID}
      {...describeDrawing(accessibilityLabel)}
    >
      <Path d={LETTERS} stroke={color ?? ink} strokeWidth={3.6} strokeLinecap="round" strokeLinejoin="round" />
    </Svg>
  );
});
