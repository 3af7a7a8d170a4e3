import {
  FontWeight,
  Graduations,
  Text,
  TextColor,
  useTailwind,
  useTextScale,
  useThemeColors,
} from '@nembra/design-system';
import { memo } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import Svg, { Circle, Path } from 'react-native-svg';

const HEIGHT = 252;
const DIAL = 104;
const TICKS = 50;
const DIAL_TICKS = 48;
/** Below this height the picture is not recognisable, and is left out. */
const LOWEST_BELL = 56;
/** Distance of the picture from the top of the screen, and the height of the tab bar. */
const ABOVE = 241;
const TABS = 62;

const RIM = Array.from({ length: DIAL_TICKS }, (_, at) => {
  const angle = (at / DIAL_TICKS) * 2 * Math.PI;
  const point = (radius: number) => `${DIAL / 2 + radius * Math.sin(angle)} ${DIAL / 2 - radius * Math.cos(angle)}`;
  return `M${point(45)}L${point(50)}`;
}).join('');

// The lengths of the lines form a bell, with a dent for the coin.
const LENGTHS = Array.from({ length: TICKS }, (_, at) => {
  const fromMiddle = Math.abs(at - (TICKS - 1) / 2);
  return Math.min(14 + 160 * Math.exp(-((fromMiddle / 12) ** 2)), 137 + 0.45 * fromMiddle ** 2);
});

type FirstCoinProps = {
  symbol: string;
  /** Height, at the normal text size, of the texts that must be visible below the picture. */
  textsBelow: number;
  /** Height of everything else below the picture, down to the main button. */
  restBelow: number;
};

/**
 * Picture of a coin that hangs below a row of lines, for a wallet without funds. It shrinks or disappears to keep the
 * main button visible.
 */
export const FirstCoin = memo(function FirstCoin({ symbol, textsBelow, restBelow }: FirstCoinProps) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const textScale = useTextScale();
  const { bottom } = useSafeAreaInsets();
  // Larger text takes taller lines and more of them, so its height grows with the square of the scale.
  const taken = ABOVE + TABS + bottom + restBelow + textsBelow * textScale ** 2;
  const bell = Math.min(HEIGHT, useWindowDimensions().height - taken) - DIAL;
  if (bell < LOWEST_BELL) return null;
  const color = colors['tick-default'] ?? '';
  const ticks = LENGTHS.map((length) => ({ length: (length * bell) / (HEIGHT - DIAL), color }));
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ height: bell + DIAL }}>
      <Graduations ticks={ticks} height={bell} />
      <View style={tw('items-center justify-center self-center')}>
        <Svg width={DIAL} height={DIAL}>
          <Path d={RIM} stroke={colors['primary-default']} strokeWidth={2} strokeLinecap="round" />
          <Circle cx={DIAL / 2} cy={DIAL / 2} r={39} fill={colors['primary-default']} />
        </Svg>
        <Text
          color={TextColor.PrimaryInverse}
          fontWeight={FontWeight.Bold}
          maxFontSizeMultiplier={1}
          style={{ position: 'absolute', fontSize: symbol.length > 1 ? 22 : 36, lineHeight: 44 }}
        >
          {symbol}
        </Text>
      </View>
    </View>
  );
});
