import { memo } from 'react';
import { Animated, Platform, View } from 'react-native';
import { FontWeight } from '../../fonts/fontFace';
import { useLoop } from '../../motion/useLoop';
import { useThemeColors } from '../../theme/useThemeColors';
import { maskOf, SensitiveTextLength } from '../SensitiveText/maskOf';
import { Text } from '../Text/Text';
import { TextColor } from '../Text/types';
import { useSpan } from '../useSpan';
import { fitFigure, fullWidthOf, quietRatio, splitDecimals } from './fitFigure';

export type FigureProps = {
  /** The formatted amount, such as "$12,739.98" or "0.25". */
  amount: string;
  /** The unit after the amount, such as "ETH", in a quieter style. */
  unit?: string;
  /** Needed when the amount can have more than two decimals; without it, a longer last group counts as thousands. */
  decimalMark?: string;
  /** False when the decimals matter. By default it is false for prices below one and for amounts with a unit. */
  hasQuietDecimals?: boolean;
  color?: TextColor;
  /** Masks the amount when the user hides balances. */
  isHidden?: boolean;
  /** Shows a caret while the amount is being typed. */
  hasCaret?: boolean;
  accessibilityLabel?: string;
  testID?: string;
};

/** The main amount of a screen. It shrinks instead of wrapping. */
export const Figure = memo(function Figure({
  amount,
  unit,
  decimalMark,
  hasQuietDecimals = unit === undefined,
  color = TextColor.TextDefault,
  isHidden,
  hasCaret,
  accessibilityLabel,
  testID,
}: FigureProps) {
  const [width, onLayout] = useSpan();
  const shown = isHidden ? maskOf(SensitiveTextLength.Medium) : amount;
  const { main, quiet: decimals } = hasQuietDecimals ? splitDecimals(shown, decimalMark) : { main: shown, quiet: '' };
  const after = unit ? ` ${unit}` : '';
  const parts = { main, quiet: decimals + after };
  const caretRoom = hasCaret ? 8 : 0;
  const size = fitFigure({ ...parts, width: width - caretRoom });
  const quietSize = Math.round(size * quietRatio);
  const spoken = accessibilityLabel ?? (isHidden ? undefined : unit ? `${amount} ${unit}` : amount);

  return (
    <View
      testID={testID}
      accessible
      accessibilityRole="text"
      accessibilityLabel={spoken}
      onLayout={onLayout}
      style={{ alignSelf: 'stretch', maxWidth: '100%', minHeight: 64 }}
    >
      {/* In a parent that is as wide as its content, the two would otherwise shrink each other step by step. */}
      <View style={{ flexDirection: 'row' }}>
        <View style={{ width: fullWidthOf(parts) + caretRoom, flexShrink: 1 }} />
      </View>
      <View style={{ flexDirection: 'row', alignItems: 'baseline' }}>
        {/* The amount is already larger than enlarged text, and must stay on one line. */}
        <Text
          maxFontSizeMultiplier={1}
          numberOfLines={1}
          fontWeight={FontWeight.Medium}
          color={color}
          style={{ fontSize: size, lineHeight: 64, letterSpacing: size * -0.039 }}
        >
          {main}
          <Quiet size={quietSize} text={decimals} />
          {hasCaret ? null : <Quiet size={quietSize} text={after} />}
        </Text>
        {hasCaret ? (
          <>
            <Caret height={size * 0.72} />
            <Quiet size={quietSize} text={after} />
          </>
        ) : null}
      </View>
    </View>
  );
});

function Quiet({ text, size }: { text: string; size: number }) {
  if (!text) return null;
  // A browser increases the line's height for a smaller part with its own line height; a phone uses that of the whole
  // text.
  const lineHeight = Platform.OS === 'web' ? size : undefined;
  return (
    <Text
      maxFontSizeMultiplier={1}
      fontWeight={FontWeight.Medium}
      color={TextColor.TextAlternative}
      style={{ fontSize: size, lineHeight, letterSpacing: size * -0.031 }}
    >
      {text}
    </Text>
  );
}

function Caret({ height }: { height: number }) {
  const blink = useLoop({ roundMs: 1060, easing: Math.round });
  const backgroundColor = useThemeColors()['primary-default'];
  return (
    <Animated.View
      style={[
        { width: 2, height: height * 1.12, marginLeft: 6, transform: [{ translateY: height * 0.06 }], backgroundColor },
        { opacity: blink.interpolate({ inputRange: [0, 1], outputRange: [1, 0] }) },
      ]}
    />
  );
}
