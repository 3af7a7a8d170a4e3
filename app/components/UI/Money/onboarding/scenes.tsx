/*
 * Draws the introduction's pictures and its rate figure. The three scenes take no props and share
 * one height, so a screen can swap them without moving the layout around them. `GrowthScene`
 * computes its bars once and animates only the view around them, while `ApyFigure` counts through
 * timed frames and lets `scale` write each one.
 */
import {
  FontWeight,
  Mark,
  Text,
  TextColor,
  useReducedMotion,
  useThemeColors,
  useTimedValue,
} from '@nembra/design-system';
import { useEffect, useMemo, useState } from 'react';
import { Animated, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { MoneyCardTilt } from '../card/MoneyCardTilt';

export const SCENE_HEIGHT = 240;
const MONTHS = 36;
const WIDTH = 364;
const GROW_MS = 900;

/** The growth of one deposit over three years, with a bar for each month. */
export function GrowthScene() {
  const colors = useThemeColors();
  const rise = useTimedValue(1, { from: 0, durationMs: GROW_MS });
  // Two paths, because each has its own colour and width. Of the 37 bars, 0, 12, 24 and 36 go to
  // `year` and the other 33 to `month`.
  const [year, month] = useMemo(() => {
    const pitch = WIDTH / MONTHS;
    const draw = (isWanted: (index: number) => boolean) =>
      Array.from({ length: MONTHS + 1 }, (_, index) => index)
        .filter(isWanted)
        .map((index) => {
          // Compound growth scaled to run from 48 to 228, which stays below the scene height of
          // 240. Bar 12 is about 48 + 180 * 0.166 = 78 high.
          const length = 48 + 180 * ((1.05 ** index - 1) / (1.05 ** MONTHS - 1));
          // Starts at the bottom edge and draws upwards, hence the minus: y grows downwards in
          // SVG.
          return `M${1 + index * pitch} ${SCENE_HEIGHT}v${-length}`;
        })
        .join('');
    return [draw((index) => index % 12 === 0), draw((index) => index % 12 !== 0)];
  }, []);
  // Scaling works around the centre, so at 0.2 the bottom edge would sit 96 too high. The shift of
  // 240 * 0.4 = 96 cancels that, and both fade out in step.
  return (
    // Scales from the bottom, so that the bars grow upwards.
    <Animated.View
      style={{
        height: SCENE_HEIGHT,
        transform: [
          { translateY: rise.interpolate({ inputRange: [0, 1], outputRange: [SCENE_HEIGHT * 0.4, 0] }) },
          { scaleY: rise.interpolate({ inputRange: [0, 1], outputRange: [0.2, 1] }) },
        ],
      }}
    >
      <Svg width="100%" height="100%" viewBox={`0 0 ${WIDTH + 2} ${SCENE_HEIGHT}`} preserveAspectRatio="none">
        <Path d={month} stroke={colors['tick-default']} strokeWidth={2} strokeLinecap="round" />
        <Path d={year} stroke={colors['primary-default']} strokeWidth={3} strokeLinecap="round" />
      </Svg>
    </Animated.View>
  );
}

export const CardScene = () => (
  <View style={{ height: SCENE_HEIGHT, justifyContent: 'center', alignItems: 'center' }}>
    <MoneyCardTilt width={300} />
  </View>
);

export const KeysScene = () => (
  <View style={{ height: SCENE_HEIGHT, justifyContent: 'center', alignItems: 'center' }}>
    <Mark size={160} />
  </View>
);

type ApyFigureProps = { apyText: string; label: string; digits: number };

const COUNT_MS = 700;
const FRAMES = 14;
/**
 * Covers 1 to 3, the range `apyDigitCount` returns. Another count would find no size.
 */
const SIZE_BY_DIGITS: Record<number, number> = { 1: 72, 2: 72, 3: 64 };

/** The yearly rate, which counts up once. */
export function ApyFigure({ apyText, label, digits }: ApyFigureProps) {
  const isStill = useReducedMotion();
  const [frame, setFrame] = useState(0);
  useEffect(() => {
    // Each frame starts the timer for the next, 14 times 50 ms. With reduced motion no timer
    // starts and the final text shows at once.
    if (isStill || frame >= FRAMES) return;
    const timer = setTimeout(() => setFrame(frame + 1), COUNT_MS / FRAMES);
    return () => clearTimeout(timer);
  }, [isStill, frame]);
  const part = isStill ? 1 : frame / FRAMES;
  const size = SIZE_BY_DIGITS[digits];
  // Replaces only the first number and keeps the text around it: '4.50%' at frame 7 of 14 reads
  // '2.25%'. The last frame uses the original text, free of rounding.
  const shown = part >= 1 ? apyText : apyText.replace(/\d+([.,]\d+)?/, (rate) => scale(rate, part));
  // Screen readers get the final rate, not the numbers in between.
  return (
    <View accessible accessibilityLabel={`${apyText} ${label}`}>
      <Text
        maxFontSizeMultiplier={1}
        numberOfLines={1}
        fontWeight={FontWeight.Medium}
        color={TextColor.SuccessDefault}
        style={{ fontSize: size, lineHeight: 80, letterSpacing: -2 }}
      >
        {shown}
      </Text>
      <Text color={TextColor.TextAlternative}>{label}</Text>
    </View>
  );
}

/** Keeps the format of the final rate, so that the text does not jump while it counts. */
function scale(rate: string, part: number): string {
  const mark = rate.includes(',') ? ',' : '.';
  // '4,20' has two decimals, so half of it becomes '2,10'; '5' has none and stays a whole number.
  const decimals = rate.split(mark)[1]?.length ?? 0;
  return (Number(rate.replace(',', '.')) * part).toFixed(decimals).replace('.', mark);
}
