import { FontWeight, Graduations, Text, TextColor, useTailwind, useThemeColors } from '@nembra/design-system';
import { memo } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';

const HEIGHT = 252;
const DIAL = 104;
const TICKS = 50;
const DIAL_TICKS = 48;

const RIM = Array.from({ length: DIAL_TICKS }, (_, at) => {
  const angle = (at / DIAL_TICKS) * 2 * Math.PI;
  const point = (radius: number) => `${DIAL / 2 + radius * Math.sin(angle)} ${DIAL / 2 - radius * Math.cos(angle)}`;
  return `M${point(45)}L${point(50)}`;
}).join('');

// A bell, with a dent where the coin hangs.
const LENGTHS = Array.from({ length: TICKS }, (_, at) => {
  const fromMiddle = Math.abs(at - (TICKS - 1) / 2);
  return Math.min(14 + 160 * Math.exp(-((fromMiddle / 12) ** 2)), 137 + 0.45 * fromMiddle ** 2);
});

/** A coin that falls out of the ruler: the picture of a wallet that waits for its first funds. */
export const FirstCoin = memo(function FirstCoin({ symbol }: { symbol: string }) {
  const tw = useTailwind();
  const colors = useThemeColors();
  const color = colors['tick-default'] ?? '';
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ height: HEIGHT }}>
      <Graduations ticks={LENGTHS.map((length) => ({ length, color }))} height={HEIGHT - DIAL} />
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
