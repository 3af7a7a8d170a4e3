import { memo } from 'react';
import { View } from 'react-native';
import { FallingBar } from './FallingBar';

/** The position and length of the mark's five bars on a grid of 48, and when the animation of each begins. */
const BARS = [
  { x: 6, length: 9, start: 0.3 },
  { x: 15, length: 20, start: 0.15 },
  { x: 24, length: 32, start: 0 },
  { x: 33, length: 20, start: 0.15 },
  { x: 42, length: 9, start: 0.3 },
];
const FIELD = 48;
const EDGE = 8;
const STROKE = 4.5;
const OWN_SHARE = 0.7;

/** The product's mark, with bars that grow from the edge. */
export const AnimatedMark = memo(function AnimatedMark({ size, durationMs }: { size: number; durationMs: number }) {
  const scale = size / FIELD;
  const width = STROKE * scale;
  return (
    <View aria-hidden style={{ width: size, height: size }}>
      {BARS.map(({ x, length, start }) => (
        <View key={x} style={{ position: 'absolute', left: x * scale - width / 2, top: EDGE * scale - width / 2 }}>
          <FallingBar
            width={width}
            length={length * scale + width}
            startLength={width}
            color="text-default"
            delayMs={start * durationMs}
            durationMs={OWN_SHARE * durationMs}
          />
        </View>
      ))}
    </View>
  );
});
