/*
 * Draws a filled rectangle with a round opening as a single SVG path. The outline and the circle
 * are subpaths of it, and the even-odd rule leaves the area inside both unpainted.
 */
import Svg, { Path } from 'react-native-svg';

export type OverlayWithHoleProps = {
  width: number;
  height: number;
  /** Diameter. */
  circleSize: number;
  circleX: number;
  circleY: number;
  fill?: string;
};

/** A dark overlay with a circular hole. */
export function OverlayWithHole({ fill = 'black', ...hole }: OverlayWithHoleProps) {
  const { width, height } = hole;
  return (
    <Svg aria-hidden width={width} height={height} viewBox={`0 0 ${width} ${height}`}>
      <Path d={toHolePath(hole)} fill={fill} fillRule="evenodd" />
    </Svg>
  );
}

function toHolePath({ width, height, circleSize, circleX, circleY }: Omit<OverlayWithHoleProps, 'fill'>): string {
  const r = circleSize / 2;
  // Half a circle. An SVG arc whose start and end coincide draws nothing, so a full circle takes
  // two.
  const halfTo = (x: number) => `A${r} ${r} 0 1 0 ${x} ${circleY}`;
  // Centre 206 and diameter 60 run from x 176 to 236 and back.
  const circle = `M${circleX - r} ${circleY}${halfTo(circleX + r)}${halfTo(circleX - r)}Z`;
  return `M0 0H${width}V${height}H0Z${circle}`;
}
