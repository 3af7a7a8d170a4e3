import { memo, useId } from 'react';
import type { ColorValue, StyleProp, ViewStyle } from 'react-native';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';
import { type Glyph, glyphs } from '../../icons/glyphs';
import { useThemeColors } from '../../theme/useThemeColors';
import { describeDrawing } from '../describeDrawing';
import type { IconName } from './types';

export type GlyphDrawingProps = {
  name: IconName;
  /** The height and width in points. */
  size: number;
  color?: ColorValue;
  /** Replaces `color`, from left to right. */
  gradient?: readonly [from: string, to: string];
  style?: StyleProp<ViewStyle>;
  testID?: string;
  accessibilityLabel?: string;
};

// A browser would shrink an icon beside a text of several lines.
const KEEPS_SIZE = { flexShrink: 0 };

/** An icon of any size and colour. `Icon` draws it in the sizes and colours of the theme. */
export const GlyphDrawing = memo(function GlyphDrawing({
  name,
  size,
  color: single,
  gradient,
  style,
  testID,
  accessibilityLabel,
}: GlyphDrawingProps) {
  const paper = useThemeColors()['background-default'];
  const gradientId = useId();
  const color = gradient ? `url(#${gradientId})` : single;
  const { d, solid, strokeWidth = 1.75 }: Glyph = glyphs[name];
  return (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      style={[KEEPS_SIZE, style]}
      testID={testID}
      {...describeDrawing(accessibilityLabel)}
    >
      {gradient ? (
        <Defs>
          <LinearGradient id={gradientId} gradientUnits="userSpaceOnUse" x1={0} y1={0} x2={24} y2={0}>
            <Stop offset={0} stopColor={gradient[0]} />
            <Stop offset={1} stopColor={gradient[1]} />
          </LinearGradient>
        </Defs>
      ) : null}
      {solid ? <Path d={solid} fill={color} /> : null}
      {d ? (
        <Path
          d={d}
          stroke={solid ? paper : color}
          strokeWidth={strokeWidth}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      ) : null}
    </Svg>
  );
});
