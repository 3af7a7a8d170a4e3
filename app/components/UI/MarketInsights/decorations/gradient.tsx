import { type FontWeight, fontFace, GlyphDrawing, sizeByVariant, Text, type TextVariant } from '@nembra/design-system';
import { useId, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, LinearGradient, Stop, Text as SvgText } from 'react-native-svg';

export const CHROME_GRADIENT_HEAD = '#ED666E';
export const CHROME_GRADIENT_TAIL = '#D86FCF';
export const CHROME_GRADIENT_LINEAR_START = { x: 0, y: 0 } as const;
export const CHROME_GRADIENT_LINEAR_END = { x: 1, y: 0 } as const;

const CHROME = [CHROME_GRADIENT_HEAD, CHROME_GRADIENT_TAIL] as const;
/** Distance from the middle of a line to the baseline, as a fraction of the font size. */
const FEET = 0.355;

/** One line of text with a gradient. An invisible copy gives the size, and is read by screen readers. */
export function GradientText({
  children,
  variant,
  fontWeight,
}: {
  children: string;
  variant: TextVariant;
  fontWeight: FontWeight;
}) {
  const id = useId();
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });
  const { fontSize = 16, lineHeight = 24, letterSpacing } = sizeByVariant[variant];
  // Includes the text size that the user has set.
  const drawnSize = (fontSize * height) / lineHeight;
  const { x: x1, y: y1 } = CHROME_GRADIENT_LINEAR_START;
  const { x: x2, y: y2 } = CHROME_GRADIENT_LINEAR_END;
  return (
    <View style={{ alignSelf: 'flex-start' }}>
      <Text
        variant={variant}
        fontWeight={fontWeight}
        numberOfLines={1}
        style={{ opacity: 0 }}
        onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
      >
        {children}
      </Text>
      {height > 0 ? (
        <Svg aria-hidden width={width} height={height} style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
          <Defs>
            <LinearGradient
              id={id}
              gradientUnits="userSpaceOnUse"
              x1={x1 * width}
              y1={y1 * height}
              x2={x2 * width}
              y2={y2 * height}
            >
              <Stop offset={0} stopColor={CHROME_GRADIENT_HEAD} />
              <Stop offset={1} stopColor={CHROME_GRADIENT_TAIL} />
            </LinearGradient>
          </Defs>
          <SvgText
            x={0}
            y={height / 2 + drawnSize * FEET}
            fill={`url(#${id})`}
            fontSize={drawnSize}
            fontFamily={fontFace({ weight: fontWeight })}
            letterSpacing={letterSpacing}
          >
            {children}
          </SvgText>
        </Svg>
      ) : null}
    </View>
  );
}

export const GradientSparkleIcon = () => <GlyphDrawing name="Ai" size={20} gradient={CHROME} />;
export const GradientArrowIcon = () => <GlyphDrawing name="ArrowRight" size={16} gradient={CHROME} />;
