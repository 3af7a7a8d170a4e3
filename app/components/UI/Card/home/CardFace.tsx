import { useId } from 'react';
import Svg, { ClipPath, Defs, G, LinearGradient, Path, Rect, Stop, type SvgProps } from 'react-native-svg';

const WIDTH = 851;
const HEIGHT = 540;
const PITCH = 19;
const LONG_EVERY = 4;
/** The lengths of the mark's five bars as parts of the longest, by their distance from the middle. */
const BARS = [1, 0.66, 0.33] as const;

export type CardDrawingProps = SvgProps & { hasLowerOpacity?: boolean };

type CardFaceProps = CardDrawingProps & {
  background: readonly string[];
  ticks: string;
  /** The mark's height, from its top to its end. */
  bars: readonly string[];
  markAt: { x: number; top: number; height: number };
};

/** Draws a card in the proportions of a bank card, as wide as its container. */
export function CardFace({ hasLowerOpacity, background, ticks, bars, markAt, ...props }: CardFaceProps) {
  const id = useId();
  const { x, top, height } = markAt;
  const pitch = (height / 370) * PITCH;
  const bar = Math.max(6, pitch * 0.86);
  return (
    <Svg
      width="100%"
      height="100%"
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      opacity={hasLowerOpacity ? 0.45 : 1}
      aria-hidden
      {...props}
    >
      <Defs>
        <LinearGradient id={`${id}-background`} x1="1" y1="0" x2="0" y2="1">
          {toStops(background)}
        </LinearGradient>
        <LinearGradient id={`${id}-bars`} gradientUnits="userSpaceOnUse" x1="0" y1={top} x2="0" y2={top + height}>
          {toStops(bars)}
        </LinearGradient>
        <ClipPath id={`${id}-edge`}>
          <Rect width={WIDTH} height={HEIGHT} rx={31.8} />
        </ClipPath>
      </Defs>
      <G clipPath={`url(#${id}-edge)`}>
        <Rect width={WIDTH} height={HEIGHT} fill={`url(#${id}-background)`} />
        <Path d={drawTicks(markAt, pitch)} stroke={ticks} strokeWidth={3} strokeOpacity={0.5} strokeLinecap="round" />
        {BARS.flatMap((part, step) =>
          [...new Set([-step, step])].map((side) => (
            <Rect
              key={side}
              x={x + side * LONG_EVERY * pitch - bar / 2}
              // A bar at the card's edge has no rounded upper end.
              y={top === 0 ? -bar : top}
              width={bar}
              height={part * height + (top === 0 ? bar : 0)}
              rx={bar / 2}
              fill={`url(#${id}-bars)`}
            />
          )),
        )}
      </G>
    </Svg>
  );
}

const toStops = (colors: readonly string[]) =>
  colors.map((color, index) => <Stop key={color} offset={index / (colors.length - 1)} stopColor={color} />);

/**
 * Draws the ruler along the card's edge, whose ticks grow into the mark. A mark away from the edge gets short ticks
 * around it.
 */
function drawTicks({ x, top, height }: CardFaceProps['markAt'], pitch: number): string {
  const isOnEdge = top === 0;
  const from = isOnEdge ? -Math.floor(x / pitch) : -9;
  const to = isOnEdge ? Math.floor((WIDTH - x) / pitch) : 9;
  const lines: string[] = [];
  for (let at = from; at <= to; at += 1) {
    const isBar = Math.abs(at) <= 2 * LONG_EVERY && at % LONG_EVERY === 0;
    if (isBar) continue;
    const plain = at % LONG_EVERY === 0 ? 0.12 : 0.07;
    const inMark = 1 - Math.abs(at) * 0.084;
    lines.push(`M${x + at * pitch} ${top}v${height * Math.max(plain, inMark)}`);
  }
  return lines.join('');
}
