import {
  AnimationDuration,
  useIsTextEnlarged,
  useIsWindowShort,
  useLoop,
  useReducedMotion,
  useThemeColors,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { Animated, Easing, View } from 'react-native';
import Svg, { Circle, G, Line, Path, Rect } from 'react-native-svg';
import { PerpsTutorialSelectorsIDs as ids } from '../testIds';
import { Artboard } from './tutorialScreens';

const ROUND_MS = AnimationDuration.Regularly * 16;
const USUAL = { picture: 350, drawing: 280 };
const SMALL = { picture: 160, drawing: 148 };

/** On short phones and below enlarged text, a picture of the usual height would be cut off by the buttons. */
function useHeights() {
  const isWindowShort = useIsWindowShort();
  return useIsTextEnlarged() || isWindowShort ? SMALL : USUAL;
}

/** The picture of a tutorial page, with a slight animation unless the phone is set to reduce motion. */
export function TutorialPicture({ artboard }: { artboard?: Artboard }) {
  const { picture: height } = useHeights();
  const isStill = useReducedMotion();
  const round = useLoop({ roundMs: ROUND_MS, easing: Easing.linear, isPlaying: !isStill });
  const lift = round.interpolate({ inputRange: [0, 0.5, 1], outputRange: [0, -8, 0] });
  const drawing = artboard ? <Drawing artboard={artboard} /> : <Rise />;
  return (
    <View
      aria-hidden
      style={{ width: '100%', height, justifyContent: artboard ? 'center' : 'flex-end' }}
      testID={artboard ? undefined : ids.CHARACTER_IMAGE}
    >
      <Animated.View style={{ transform: [{ translateY: lift }] }}>{drawing}</Animated.View>
    </View>
  );
}

function Board({ children }: { children: ReactNode }) {
  return (
    <Svg width="100%" height={useHeights().drawing} viewBox="0 0 320 280">
      {children}
    </Svg>
  );
}

function useInk() {
  const colors = useThemeColors();
  return {
    ink: String(colors['text-default']),
    quiet: String(colors['tick-default']),
    up: String(colors['success-default']),
    down: String(colors['error-default']),
    accent: String(colors['primary-default']),
    ground: String(colors['background-section']),
  };
}

const RISING = 'M24 214 L72 186 L108 198 L156 140 L196 152 L248 84 L296 56';
const TICKS = Array.from({ length: 29 }, (_, index) => 30 + index * 9);
const FALLING = 'M24 66 L72 96 L108 84 L156 142 L196 128 L248 198 L296 224';

/** Rising candles with a ruler below. */
function Rise() {
  const { up, down, quiet, accent } = useInk();
  const candles = [180, 160, 172, 132, 144, 100, 76];
  return (
    <Board>
      {candles.map((top, index) => {
        const x = 40 + index * 38;
        const color = index > 0 && top > (candles[index - 1] ?? 0) ? down : up;
        return (
          <G key={x}>
            <Line x1={x} y1={top - 16} x2={x} y2={top + 52} stroke={color} strokeWidth={2} />
            <Rect x={x - 7} y={top} width={14} height={36} rx={2} fill={color} />
          </G>
        );
      })}
      {TICKS.map((x) => (
        <Line
          key={x}
          x1={x}
          y1={250}
          x2={x}
          y2={x % 45 === 30 ? 272 : 262}
          stroke={x === 255 ? accent : quiet}
          strokeWidth={2}
        />
      ))}
    </Board>
  );
}

function Drawing({ artboard }: { artboard: Artboard }) {
  const { ink, quiet, up, down, accent, ground } = useInk();
  const line = { fill: 'none', strokeWidth: 5, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  if (artboard === Artboard.SHORT_LONG) {
    return (
      <Board>
        <Path d={RISING} stroke={up} {...line} />
        <Path d={FALLING} stroke={down} {...line} />
      </Board>
    );
  }
  if (artboard === Artboard.LEVERAGE) {
    return (
      <Board>
        <Rect x={56} y={176} width={56} height={56} rx={8} fill={accent} />
        <Rect x={144} y={64} width={120} height={168} rx={8} fill={ground} stroke={accent} strokeWidth={3} />
        {[0, 1, 2].map((step) => (
          <Line
            key={step}
            x1={144}
            x2={264}
            y1={176 - step * 56}
            y2={176 - step * 56}
            stroke={quiet}
            strokeDasharray="3 7"
            strokeWidth={2}
          />
        ))}
      </Board>
    );
  }
  if (artboard === Artboard.LIQUIDATION) {
    return (
      <Board>
        <Line x1={24} x2={296} y1={216} y2={216} stroke={down} strokeWidth={3} strokeDasharray="3 9" />
        <Path d="M24 70 L80 96 L120 80 L176 150 L216 138 L262 204" stroke={ink} {...line} />
        <Circle cx={262} cy={204} r={9} fill={down} />
      </Board>
    );
  }
  const isReady = artboard === Artboard.READY;
  return (
    <Board>
      <Path d={RISING} stroke={isReady ? up : ink} {...line} />
      <Circle cx={248} cy={84} r={30} fill={isReady ? up : accent} />
      <Path d={isReady ? 'M234 84 L244 95 L263 73' : 'M238 74 L258 94 M258 74 L238 94'} stroke={ground} {...line} />
    </Board>
  );
}
